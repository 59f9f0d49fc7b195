import { backendNow } from '../../backend/backend-time.ts'
import { useCmsContent } from '../../content/cms-content.ts'
import { siteName } from '../../site/platform-name.ts'

/** The line about the site's rights, which administrators may reword. */
export const useSiteNotice = () =>
  useCmsContent('footer').getContent(
    'copyright',
    `© ${new Date(backendNow()).getFullYear()} ${siteName()}. Все права защищены.`,
  )
