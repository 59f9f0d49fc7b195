import { SITE_DEFAULTS } from '../seo/site-defaults.ts'
import { useCmsContent } from '../site/cms-content.ts'
import { useSite } from '../site/site.ts'

/** Whose site this is, and the line about its rights that administrators may reword. */
export function useSiteNotice() {
  const { mode } = useSite()
  const { getContent } = useCmsContent('footer')
  const { brand } = SITE_DEFAULTS[mode]
  return {
    brand,
    notice: getContent('copyright', `© ${new Date().getFullYear()} ${brand}. Все права защищены.`),
  }
}
