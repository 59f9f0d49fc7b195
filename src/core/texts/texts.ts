import i18next from 'i18next'
import { initReactI18next } from 'react-i18next'
import { en } from './en.ts'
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

/** Ready when it returns, so that the first screen already speaks the chosen language. */
export function startTexts() {
  i18next.use(initReactI18next).init({
    lng: localStorage.getItem(STORED_LANGUAGE) || 'ru',
    fallbackLng: 'ru',
    resources: { ru: { translation: ru }, en: { translation: en } },
    // React escapes what it renders.
    interpolation: { escapeValue: false },
    initAsync: false,
  })
}

export function chooseLanguage(language: Language) {
  i18next.changeLanguage(language)
  localStorage.setItem(STORED_LANGUAGE, language)
}
