/** The backend gives no more rows in one answer. */
const MOST_ROWS = 1000

interface PagedRequest<T> {
  range(from: number, to: number): PromiseLike<{ data: T[] | null; error: unknown }>
}

/**
 * Reads a list that may be longer than one answer. `ask` makes the request anew for each page, always in the same
 * order: one that ends with a unique column.
 */
export async function readAllRows<T>(ask: () => PagedRequest<T>): Promise<T[]> {
  const all: T[] = []
  for (;;) {
    const { data, error } = await ask().range(all.length, all.length + MOST_ROWS - 1)
    if (error) throw error
    all.push(...(data ?? []))
    if ((data?.length ?? 0) < MOST_ROWS) return all
  }
}
