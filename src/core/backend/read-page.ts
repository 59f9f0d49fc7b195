interface CountedRequest<T> {
  range(from: number, to: number): PromiseLike<{ data: T[] | null; count: number | null; error: unknown }>
}

/**
 * One page of a list, counted from 1, and how many rows are `found` on all of them. The list is asked for with
 * `count: 'exact'`, in an order that ends with a unique column.
 */
export async function readPage<T>(list: CountedRequest<T>, page: number, size: number) {
  const { data, count, error } = await list.range((page - 1) * size, page * size - 1)
  if (error) throw error
  return { rows: data ?? [], found: count ?? 0 }
}
