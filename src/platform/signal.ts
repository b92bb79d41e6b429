/** Listeners to one kind of news. One that is added or removed while the news goes round is not affected by it. */
export function createSignal<News = void>() {
  const subscriptions = new Set<{ listener: (news: News) => void }>();

  return {
    emit(news: News) {
      for (const { listener } of [...subscriptions]) listener(news);
    },
    listen(listener: (news: News) => void): () => void {
      const subscription = { listener };
      subscriptions.add(subscription);
      return () => void subscriptions.delete(subscription);
    },
  };
}
