#include "engine/device/AppStore.h"

#include <algorithm>
#include <unicode/numfmt.h>

#include "engine/data/Files.h"
#include "engine/data/Guid.h"
#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "engine/scene/Resources.h"
#include "engine/scene/TemplateNames.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"

void StoreProduct::describe(TypeDescription<StoreProduct>& type) {
    type.field("id", &StoreProduct::id)
        .field("titleKey", &StoreProduct::titleKey)
        .field("description", &StoreProduct::description)
        .field("price", &StoreProduct::price)
        .field("currencyCode", &StoreProduct::currencyCode);
}

std::string StoreProduct::title() const { return templateText(titleKey); }

// As the device's country writes it: $1.99, 1,99 $.
std::string StoreProduct::priceText() const {
    UErrorCode error = U_ZERO_ERROR;
    const auto country = icu::Locale::forLanguageTag(Culture::device().tag(), error);
    const std::unique_ptr<icu::NumberFormat> form(icu::NumberFormat::createCurrencyInstance(country, error));
    if (U_SUCCESS(error)) form->setCurrency(icu::UnicodeString::fromUTF8(currencyCode).getTerminatedBuffer(), error);
    if (U_FAILURE(error)) return formatNumber(price, "N2", Culture::device()) + ' ' + currencyCode;
    icu::UnicodeString text;
    std::string result;
    return form->format(price, text).toUTF8String(result);
}

void StoreOrder::describe(TypeDescription<StoreOrder>& type) {
    type.field("store", &StoreOrder::store)
        .field("productId", &StoreOrder::productId)
        .field("orderId", &StoreOrder::orderId);
}

std::string StoreOrder::receipt() const { return toJson(*this); }

const char* nameOf(PurchaseFailureReason reason) {
    constexpr const char* names[] = {
        "PurchasingUnavailable", "ExistingPurchasePending", "ProductUnavailable",   "SignatureInvalid",
        "UserCancelled",         "PaymentDeclined",         "DuplicateTransaction", "Unknown"};
    return names[static_cast<int>(reason)];
}

void AppStore::open(std::string ordersFile) {
    file = std::move(ordersFile);
    orders = tryFromJson<std::vector<StoreOrder>>(readFileIfPresent(file).value_or("[]"))
                 .value_or(std::vector<StoreOrder>());
}

Promise<std::vector<StoreProduct>> AppStore::initialize(std::vector<std::string> productIds) {
    note("initialize");
    return start.answer(true).then(owner(), [productIds = std::move(productIds)](bool isThere) {
        if (!isThere) throw Exception("PurchasingUnavailable");
        auto products =
            fromJson<std::vector<StoreProduct>>(readFile(resources().contentFolder() + "/device/products.json"));
        std::erase_if(products,
                      [&](const StoreProduct& product) { return std::ranges::count(productIds, product.id) == 0; });
        if (products.empty()) throw Exception("NoProductsAvailable");
        return products;
    });
}

void AppStore::purchase(const StoreProduct& product) {
    note("purchase " + product.id);
    payment.answerBy([&] { return askToPay(product); })
        .done(
            owner(),
            [this, id = product.id](bool hasPaid) {
                if (hasPaid) return placeOrder(id);
                onPurchaseFailed.raise({id, PurchaseFailureReason::UserCancelled, "Cancelled"});
            },
            [this, id = product.id](std::exception_ptr failure) {
                onPurchaseFailed.raise({id, PurchaseFailureReason::PaymentDeclined, describeFailure(failure)});
            });
}

void AppStore::confirm(const std::string& orderId) {
    note("confirm " + orderId);
    std::vector<StoreOrder> left = orders;
    std::erase_if(left, [&](const StoreOrder& order) { return order.orderId == orderId; });
    keep(std::move(left));
}

Promise<bool> AppStore::askToPay(const StoreProduct& product) {
    return device()
        .sheet
        .show({.text = product.title() + '\n' + product.priceText() + '\n' + templateText("device.no-money"),
               .buttons = {templateText("common.buy"), templateText("common.cancel")}})
        .then(owner(), [](int button) { return button == 0; });
}

void AppStore::placeOrder(const std::string& productId) {
    const StoreOrder order{.productId = productId, .orderId = newGuid()};
    std::vector<StoreOrder> pending = orders;
    pending.push_back(order);
    try {
        keep(std::move(pending));
    } catch (const Exception& failure) {
        return onPurchaseFailed.raise({productId, PurchaseFailureReason::Unknown, failure.message()});
    }
    onPurchased.raise(order);
}

void AppStore::keep(std::vector<StoreOrder> pending) {
    if (!file.empty()) writeFile(file, toJson(pending), FileAccess::ownerOnly);
    orders = std::move(pending);
}
