import { useCmsContent } from '../../content/cms-content.ts'
import { siteName } from '../../site/platform-name.ts'

/** The line about the site's rights, which administrators may reword. */
export const useSiteNotice = () =>
  useCmsContent('footer').getContent(
    'copyright',
    `© ${new Date().getFullYear()} ${siteName()}. Все права защищены.`,
  )
