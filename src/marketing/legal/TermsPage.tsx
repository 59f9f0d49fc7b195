/*
 * Hands the writer of the offer contract to the shared LegalPage, in the same way as the privacy
 * page.
 */
import { LegalPage } from './LegalPage.tsx'
import { writeTerms } from './terms.ts'

export default function TermsPage() {
  return <LegalPage pageSlug="terms" title="Договор оферты" write={writeTerms} />
}
