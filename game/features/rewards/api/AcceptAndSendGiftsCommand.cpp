/*
 * Ties the field names of the gift command's data to the C++ members that hold them. No field is
 * marked as required. The strings are separate from the member names, so renaming a member doesn't
 * rename its field.
 */
#include "game/features/rewards/api/AcceptAndSendGiftsCommand.h"

#include "engine/types/TypeDescription.h"

void GiftResultNode::describe(TypeDescription<GiftResultNode>& type) {
    type.field("exception", &GiftResultNode::exception)
        .field("receivedGift", &GiftResultNode::receivedGift)
        .field("sentGift", &GiftResultNode::sentGift);
}

void AcceptAndSendGiftsParams::describe(TypeDescription<AcceptAndSendGiftsParams>& type) {
    type.field("initialSend", &AcceptAndSendGiftsParams::initialSend)
        .field("friendUserIds", &AcceptAndSendGiftsParams::friendUserIds);
}

void AcceptAndSendGiftsResult::describe(TypeDescription<AcceptAndSendGiftsResult>& type) {
    type.field("giftResults", &AcceptAndSendGiftsResult::giftResults);
}
