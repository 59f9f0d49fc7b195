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

/** The first `count` rows of a list of which a procedure gives no more than `most` at once. */
export async function readFirstRows<T>(
  count: number,
  most: number,
  read: (part: { p_offset: number; p_limit: number }) => Promise<T[]>,
): Promise<T[]> {
  const parts = Array.from(Array(Math.ceil(count / most)), (_, index) => index * most)
  const rows = parts.map((p_offset) => read({ p_offset, p_limit: Math.min(most, count - p_offset) }))
  return (await Promise.all(rows)).flat()
}

/** How many rows a long list shows after «Показать ещё»: a few presses lead to its end. */
export const withMore = (shown: number) => shown + Math.min(shown, 800)
