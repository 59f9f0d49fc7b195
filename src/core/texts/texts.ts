import { createContext, use, useSyncExternalStore } from 'react'
import { ru } from './ru.ts'

type Wording<Group> = { [Key in keyof Group]: Group[Key] extends string ? string : string[] }

/** What every language has to say. */
export type Texts = { [Group in keyof typeof ru]: Wording<(typeof ru)[Group]> }

/** A group and a name in it: `nav.home`. */
type Key = { [Group in keyof Texts]: `${Group}.${keyof Texts[Group] & string}` }[keyof Texts]

type TextOf<Name extends Key> = Name extends `${infer Group extends keyof Texts}.${infer Text}`
  ? Texts[Group][Text & keyof Texts[Group]]
  : never

export type Language = 'ru' | 'en'

const STORED_LANGUAGE = 'tav-lang'

const speak = (language: Language, texts: Texts) => ({
  t<Name extends Key>(name: Name) {
    const [group, text] = name.split('.') as [keyof Texts, never]
    return texts[group][text] as TextOf<Name>
  },
  i18n: { language },
})

const russian = speak('ru', ru)
let spoken = russian
const readers = new Set<() => void>()

async function show(language: Language) {
  // Only those who read English fetch it.
  spoken = language === 'ru' ? russian : speak(language, (await import('./en.ts')).en)
  for (const read of readers) read()
}

/** Ready once it has ended, so that the first screen already speaks the chosen language. */
export async function startTexts() {
  if (localStorage.getItem(STORED_LANGUAGE) === 'en') await show('en').catch(() => {})
}

export async function chooseLanguage(language: Language) {
  await show(language)
  localStorage.setItem(STORED_LANGUAGE, language)
}

function follow(reader: () => void) {
  readers.add(reader)
  return () => readers.delete(reader)
}

/** Around pages whose own words are Russian, such as a club's app: what they share with others is so, too. */
export const IsInRussian = createContext(false)

/**
 * The texts of the chosen language. Used like the hook of the same name in react-i18next, which would be a tenth of
 * what a first visit loads, for two languages without plurals or placeholders.
 */
export function useTranslation() {
  const chosen = useSyncExternalStore(follow, () => spoken)
  return use(IsInRussian) ? russian : chosen
}
