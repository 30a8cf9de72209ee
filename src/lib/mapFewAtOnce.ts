/**
 * Works through a long list with only so many tasks under way, and gives the results in its order.
 * The first failure fails the whole, and no further task is started.
 */
export async function mapFewAtOnce<Item, Result>(
  items: readonly Item[],
  atOnce: number,
  task: (item: Item, index: number) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = []
  const waiting = [...items.entries()]
  async function work() {
    try {
      for (let next = waiting.shift(); next; next = waiting.shift()) {
        const [index, item] = next
        results[index] = await task(item, index)
      }
    } finally {
      waiting.length = 0
    }
  }
  await Promise.all(Array.from({ length: atOnce }, work))
  return results
}
