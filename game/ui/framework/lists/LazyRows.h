// Short ways to rows: for a `TavGeneralScrollAdapter` a feature writes only a model and a row; and two ways of keeping
// copies of a template for the next use.
#pragma once
#include <deque>

#include "engine/scene/Template.h"
#include "game/ui/toolkit/lists/ListModels.h"

class LazyGeneralItemModel : public SimpleBaseModel {
public:
    using SimpleBaseModel::SimpleBaseModel;
    std::shared_ptr<SimpleBaseVH> GetNewModelViewHolder() const override;
};

// On the root of a row. A failure is logged, and the other rows are still filled.
class LazyGeneralItem : public Component {
public:
    virtual void setData(LazyGeneralItemModel& model) = 0;
};

class LazyGeneralVH : public SimpleBaseVH {
public:
    void CollectViews() override;
    bool CanPresentModelType(const SimpleBaseModel& model) const override;
    void UpdateViews(SimpleBaseModel& model) override;
    LazyGeneralItem* getRow() const { return row.get(); }

private:
    Ref<LazyGeneralItem> row;
};

template<class D>
class IOptimizedSceneObject {
public:
    virtual ~IOptimizedSceneObject() = default;
    virtual void cleanup() = 0;
    virtual void setData(const D& data) = 0;
};

// One row of type T, an `IOptimizedSceneObject<D>`, for each element; a few that are left over are parked.
template<class T, class D>
class OptimizedSceneObjectDataSet : public Component {
public:
    static constexpr std::size_t MAX_ITEMS_IN_POOL = 8;
    Ref<Object> container, rowTemplate;

    const std::vector<Ref<T>>& visibleSceneObjects() const { return visible; }
    const std::vector<D>& data() const { return elements; }
    void setData(std::vector<D> data) {
        elements = std::move(data);
        for (; visible.size() > elements.size(); visible.pop_back()) returnToPool(*visible.back());
        for (std::size_t i = 0; i < elements.size(); ++i) {
            T& row = i < visible.size() ? *visible[i] : addRow();
            row.cleanup();
            row.setData(elements[i]);
            row.object().setSiblingIndex(container->childCount() - 1);
        }
    }

protected:
    virtual void onChildAdded(Object&) {}
    virtual void onChildRemoved(Object&) {}
    void onFirstFrame() override { rowTemplate->setActive(false); }

private:
    T& addRow() {
        const Ref<T> row = pool.empty() ? Ref<T>(instantiate(*rowTemplate, container.get())->template getComponent<T>())
                                        : pool.front();
        if (!pool.empty()) pool.pop_front();
        visible.push_back(row);
        row->object().setActive(true);
        onChildAdded(row->object());
        return *row;
    }
    void returnToPool(T& row) {
        onChildRemoved(row.object());
        if (pool.size() >= MAX_ITEMS_IN_POOL) return destroy(&row.object());
        row.cleanup();
        row.object().setActive(false);
        pool.emplace_back(&row);
    }

    std::vector<Ref<T>> visible;
    std::vector<D> elements;
    std::deque<Ref<T>> pool;
};

// Last in, first out. It neither hides nor moves what is returned.
template<class T>
class ObjectPooler {
public:
    explicit ObjectPooler(Object& templateToPool) : source(&templateToPool) {}

    T& getItem(Object* parent = nullptr) {
        Ref<T> item;
        for (; !item && !free.empty(); free.pop_back()) item = free.back();
        if (!item) item = instantiate(*source, parent)->template getComponent<T>();
        if (const Object* const above = item->object().parent())
            item->object().setSiblingIndex(above->childCount() - 1);
        return *item;
    }
    void returnItem(T& item) { free.emplace_back(&item); }
    void clearPoolAndDestroyItems() {
        for (const Ref<T>& item : std::exchange(free, {}))
            if (item) destroy(&item->object());
    }

private:
    Ref<Object> source;
    std::vector<Ref<T>> free;
};
