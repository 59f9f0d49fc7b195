/** The backend gives no more rows in one answer. */
const MOST_ROWS = 1000

interface PagedRequest<T> {
  range(from: number, to: number): PromiseLike<{ data: T[] | null; error: unknown }>
}

/**
 * Reads a list that may be longer than one answer. `ask` makes the request anew for each page, always in the same
 * order: one that ends with a unique column. No more than `most` are read.
 */
export async function readAllRows<T>(
  ask: () => PagedRequest<T>,
  most = Number.POSITIVE_INFINITY,
): Promise<T[]> {
  const all: T[] = []
  for (;;) {
    const wanted = Math.min(MOST_ROWS, most - all.length)
    const { data, error } = await ask().range(all.length, all.length + wanted - 1)
    if (error) throw error
    all.push(...(data ?? []))
    if ((data?.length ?? 0) < MOST_ROWS || all.length >= most) return all
  }
}
