import i18next from 'i18next'
import { initReactI18next } from 'react-i18next'
import { ru } from './ru.ts'

type Wording<Group> = { [Key in keyof Group]: Group[Key] extends string ? string : string[] }

/** What every language has to say. */
export type Texts = { [Group in keyof typeof ru]: Wording<(typeof ru)[Group]> }

declare module 'i18next' {
  interface CustomTypeOptions {
    defaultNS: 'translation'
    resources: { translation: Texts }
  }
}

export type Language = 'ru' | 'en'

const STORED_LANGUAGE = 'tav-lang'

async function show(language: Language) {
  // Only those who read English fetch it.
  if (!i18next.hasResourceBundle(language, 'translation')) {
    const { en } = await import('./en.ts')
    i18next.addResourceBundle(language, 'translation', en)
  }
  await i18next.changeLanguage(language)
}

/** Ready once it has ended, so that the first screen already speaks the chosen language. */
export async function startTexts() {
  i18next.use(initReactI18next).init({
    lng: 'ru',
    fallbackLng: 'ru',
    resources: { ru: { translation: ru } },
    // React escapes what it renders.
    interpolation: { escapeValue: false },
    initAsync: false,
  })
  if (localStorage.getItem(STORED_LANGUAGE) === 'en') await show('en').catch(() => {})
}

export async function chooseLanguage(language: Language) {
  await show(language)
  localStorage.setItem(STORED_LANGUAGE, language)
}
