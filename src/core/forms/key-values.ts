/** Rows of a table of keys, as a form holds them: every key has a text, stored or not. */
export const valuesOfKeys = <Key extends string>(
  keys: readonly { key: Key }[],
  stored: readonly { key: string; value: string | null }[],
  defaults: Partial<Record<Key, string>> = {},
) =>
  Object.fromEntries(
    keys.map(({ key }) => [key, stored.find((row) => row.key === key)?.value ?? defaults[key] ?? '']),
  ) as Record<Key, string>
