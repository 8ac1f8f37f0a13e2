// Who lives how long: guards for late calls, weak pointers, signals and counted references.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

// Add one to every class that passes `this` to a later call. Calls that it guards are dropped once the object is gone.
class Alive {
  struct Life {
    bool over = false;
    std::shared_ptr<const Life> parent{};
  };

 public:
  struct Token {
    std::shared_ptr<const Life> life{};
    explicit operator bool() const {
      const Life* l = life.get();
      while (l && !l->over) l = l->parent.get();
      return life && !l;
    }
  };
  Alive() : life_(std::make_shared<Life>()) {}
  static Alive under(Token parent) { return Alive(std::move(parent.life)); }  // over with its parent, too
  Alive(const Alive& a) : Alive(a.life_->parent) {}                           // a copied owner has a life of its own
  Alive& operator=(const Alive&) { return *this; }
  ~Alive() { end(); }

  void end() { life_->over = true; }  // for good
  void renew() {                      // drops what was guarded so far and goes on
    if (!life_->over) restart();
  }
  operator Token() const { return {life_}; }

 private:
  friend class Node;
  void restart() {
    end();
    life_ = std::make_shared<Life>(Life{.parent = life_->parent});
  }
  explicit Alive(std::shared_ptr<const Life> parent) : life_(std::make_shared<Life>(Life{.parent = std::move(parent)})) {}
  std::shared_ptr<Life> life_;
};

// A function that does nothing once `owner` has gone. Create and call it on the main thread; other threads may only pass it on.
template <class F>
auto guard(Alive::Token owner, F fn) {
  return [ owner = std::move(owner), fn = std::move(fn) ](auto&&... a) mutable requires std::invocable<F&, decltype(a)...> {
    if (owner) fn(std::forward<decltype(a)>(a)...);
  };
}

// A pointer that is null once the `alive` of its object has ended. An object that renews it and lives on has a `wholeLife`, too.
template <class T>
class Weak {
 public:
  Weak(T* object = nullptr) : object_(object) {
    if (!object) return;
    if constexpr (requires { object->wholeLife; })
      life_ = object->wholeLife;
    else
      life_ = object->alive;
  }
  T* get() const { return life_ ? object_ : nullptr; }
  T* operator->() const { return get(); }
  explicit operator bool() const { return get(); }

 private:
  T* object_;
  Alive::Token life_{};
};

// Runs a copy, so that the function may replace or free itself; an empty one does nothing.
template <class F, class... A>
void fire(const F& fn, A&&... a) {
  if (fn) {
    auto copy = fn;
    copy(std::forward<A>(a)...);
  }
}

template <class... A>
class Signal {
 public:
  void connect(Alive::Token owner, std::function<void(A...)> fn) { list_.emplace_back(std::move(owner), std::move(fn)); }
  void emit(A... a) {
    std::erase_if(list_, [](const auto& c) { return !c.first; });
    for (auto& [owner, fn] : std::vector(list_))
      if (owner) fn(a...);
  }

 private:
  std::vector<std::pair<Alive::Token, std::function<void(A...)>>> list_;
};

template <class T>
class Ref;
template <class T, class... A>
Ref<T> make(A&&... args);

// Counts its holders, on the main thread only. When the last one has released it, it is deleted at the end of the frame.
class Counted {
 public:
  Counted() = default;
  Counted(const Counted&) = delete;
  Counted& operator=(const Counted&) = delete;

 protected:
  virtual ~Counted() = default;

 private:
  template <class T>
  friend class Ref;
  template <class T, class... A>
  friend Ref<T> make(A&&... args);
  friend class Node;
  friend class Loop;
  void release();
  static bool freeReleased();  // deletes what nobody holds any more; false: there was nothing
  int holders_ = 1;
  bool released_ = false;
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  explicit Ref(T* object) : object_(object) { hold(); }
  Ref(const Ref& o) : object_(o.object_) { hold(); }
  Ref(Ref&& o) noexcept : object_(std::exchange(o.object_, nullptr)) {}
  template <class U>
  requires std::convertible_to<U*, T*> Ref(const Ref<U>& o) : object_(o.get()) { hold(); }
  Ref& operator=(Ref o) noexcept {
    std::swap(object_, o.object_);
    return *this;
  }
  ~Ref() {
    if (object_) static_cast<Counted*>(object_)->release();
  }
  T* get() const { return object_; }
  T* operator->() const { return object_; }
  T& operator*() const { return *object_; }
  explicit operator bool() const { return object_; }

 private:
  template <class U, class... A>
  friend Ref<U> make(A&&... args);
  void hold() {
    if (object_) ++static_cast<Counted*>(object_)->holders_;
  }
  T* object_ = nullptr;
};

template <class T, class... A>
Ref<T> make(A&&... args) {
  Ref<T> made;
  made.object_ = new T(std::forward<A>(args)...);  // it starts with one holder, so that a constructor may pass `this` on
  return made;
}

}  // namespace engine
