/*
 * Lets a club word its privacy policy and offer agreement, and decide whether players must accept
 * them. The stored documents are loaded once and handed to one panel for each type, which edits
 * and saves its own document. The consent switch saves separately and at once, and first stores
 * the standard text of any document that has no row yet. Both ways of saving reload the same
 * query, so the panels show what is stored.
 */
import { List, Stack, Switch } from '@mantine/core'
import { updateClub } from '@/club/update-club.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { useInstantForm } from '@/core/forms/use-instant-form.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { titleOfDocument } from '../consent/documents.ts'
import { DEFAULT_OFFER_AGREEMENT, DEFAULT_PRIVACY_POLICY } from './defaults.ts'
import { LegalDocumentPanel } from './LegalDocumentPanel.tsx'
import { keepShownDocuments, legalDocumentsKey, useLegalDocuments } from './queries.ts'

/**
 * Both the tabs and the consent switch work from this list. `standard` is the text a panel shows
 * while nothing is stored and also the text stored when consent is switched on, so players are
 * asked about the wording that the owner saw.
 */
const LEGAL_DOC_TYPES = [
  {
    type: 'privacy_policy',
    description: 'Документ о сборе, хранении и обработке персональных данных',
    standard: DEFAULT_PRIVACY_POLICY,
  },
  {
    type: 'offer_agreement',
    description: 'Публичный договор-оферта об условиях предоставления услуг',
    standard: DEFAULT_OFFER_AGREEMENT,
  },
] as const

/** What players accept before they use the club's site, and whether they have to. */
export default function ClubLegalDocuments({ club }: { club: Tables<'clans'> }) {
  // `isEmpty` answers false because a club without stored documents still needs its tabs: `find`
  // then gives undefined, and the panel starts from the standard text.
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Юридические документы"
        caption="Настройте политику конфиденциальности и договор оферты для вашего клуба"
      />
      <ConsentSwitch club={club} />
      <QueryState query={useLegalDocuments(club.id)} waiting={<WaitingRows />} isEmpty={() => false}>
        {(documents) => (
          <PanelTabs
            label="Документы"
            tabs={LEGAL_DOC_TYPES.map(({ type, ...texts }) => ({
              id: type,
              label: titleOfDocument(type),
              // Saving one document must not lose what was typed in the other.
              keepsInput: true,
              content: (
                <LegalDocumentPanel
                  club={club}
                  docType={type}
                  document={documents.find(({ doc_type }) => doc_type === type)}
                  {...texts}
                />
              ),
            }))}
          />
        )}
      </QueryState>
      <Card title="Юридическая значимость">
        <List size="sm">
          <List.Item>Согласие фиксируется с привязкой к аккаунту пользователя (ФИО, телефон/email)</List.Item>
          <List.Item>Записывается IP-адрес, User-Agent, дата и версия документа</List.Item>
          <List.Item>Пользователь обязан прокрутить документ до конца перед принятием</List.Item>
          <List.Item>
            Факт ознакомления = электронная подпись (п.2 ст.160 ГК РФ, ФЗ-63 «Об электронной подписи»)
          </List.Item>
          <List.Item>При обновлении документа пользователи повторно принимают новую версию</List.Item>
        </List>
      </Card>
    </Stack>
  )
}

/**
 * Turns the duty to accept on or off, apart from the forms in the tabs; text typed there but not
 * saved is not stored by it.
 */
function ConsentSwitch({ club }: { club: Tables<'clans'> }) {
  // Two queries are reloaded because one change can touch both the club and its documents.
  const form = useInstantForm({
    stored: { require_legal_consent: club.require_legal_consent },
    // The documents come first: if storing them fails, the error ends the function and the club
    // doesn't demand consent to texts that aren't there. Documents already stored keep their
    // wording, since the insert ignores duplicates. Switching off skips this step and deletes
    // nothing.
    async submit(change) {
      // Players are only asked about what is stored.
      if (change.require_legal_consent)
        await keepShownDocuments(
          club.id,
          LEGAL_DOC_TYPES.map(({ type, standard }) => ({ doc_type: type, content_md: standard })),
        )
      await updateClub(club.id, change)
    },
    reloads: [USER_CLUB_KEY, legalDocumentsKey(club.id)],
    // Chosen by the value that was submitted, so turning the switch on and off give different
    // messages.
    done: ({ require_legal_consent }) =>
      require_legal_consent ? 'Согласие включено — игроки увидят документы при входе' : 'Согласие отключено',
    failed: 'Ошибка',
  })
  return (
    <Card
      title="Требовать согласие при входе"
      caption="Игроки должны прочитать и принять документы перед доступом к клубу. Факт согласия записывается с IP-адресом и цифровой подписью."
      actions={<Switch aria-label="Требовать согласие при входе" {...form.field('require_legal_consent')} />}
    />
  )
}
