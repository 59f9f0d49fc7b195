/*
 * Turns a document's type into the title and icon shown to the player. A type missing from the
 * tables gets a general title and the shield.
 */
import { FileText, type LucideIcon, ShieldCheck } from 'lucide-react'

/** What players accept before they use a club's site. */
const LEGAL_DOC_TITLES: Record<string, string> = {
  privacy_policy: 'Политика конфиденциальности',
  offer_agreement: 'Договор оферты',
}

const LEGAL_DOC_ICONS: Record<string, LucideIcon> = {
  privacy_policy: ShieldCheck,
  offer_agreement: FileText,
}

export const titleOfDocument = (type: string) => LEGAL_DOC_TITLES[type] ?? 'Документ'

export const iconOfDocument = (type: string) => LEGAL_DOC_ICONS[type] ?? ShieldCheck
