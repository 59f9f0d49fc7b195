/*
 * Hands the writer of the privacy text to the shared LegalPage, which gets the slug and the title
 * along with it.
 */
import { LegalPage } from './LegalPage.tsx'
import { writePrivacy } from './privacy.ts'

export default function PrivacyPage() {
  return <LegalPage pageSlug="privacy" title="Политика конфиденциальности" write={writePrivacy} />
}
