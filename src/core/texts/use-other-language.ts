import { chooseLanguage, useTranslation } from './texts.ts'

/** The language that isn't shown, called by its own name. */
export function useOtherLanguage() {
  const isRussian = useTranslation().i18n.language === 'ru'
  return {
    name: isRussian ? 'English' : 'Русский',
    /** Takes it at once, and for the next visit. */
    choose: () => chooseLanguage(isRussian ? 'en' : 'ru'),
  }
}
