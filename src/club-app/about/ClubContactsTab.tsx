/*
 * Shows how to reach a club: a card with its description, then its contacts gathered into titled
 * cards. Both the description and the contacts are looked up by key in the club's content, but
 * only the contacts wait for the query to finish. `GROUPS` fixes which contacts share a card and
 * the order in which they appear.
 */
import { SimpleGrid, Spoiler, Stack, Text, VisuallyHidden } from '@mantine/core'
import { Phone } from 'lucide-react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { type ContactKey, givenContacts } from '@/club/contacts.ts'
import { type ClubContent, useClubContent } from '@/club/content.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { TypedText } from '@/ui/text/TypedText.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { Columns } from '../Columns.tsx'
import { OwnCard } from '../OwnCard.tsx'
import type { ClubAppScope } from '../scope.ts'
import { ClubGallery } from './ClubGallery.tsx'
import { ContactRow } from './ContactRow.tsx'
import { TabHeading } from './TabHeading.tsx'

/** Of the description. */
const TWO_LINES_PX = 50

/** What each card of the page holds. */
const GROUPS: { title: string; keys: ContactKey[] }[] = [
  { title: 'Телефон', keys: ['phone', 'phone2'] },
  { title: 'Адрес', keys: ['address'] },
  { title: 'Часы работы', keys: ['working_hours'] },
  { title: 'Email', keys: ['email'] },
  { title: 'Социальные сети', keys: ['telegram', 'vk', 'instagram', 'whatsapp', 'website'] },
]

/** How to reach the club. */
export default function ClubContactsTab({ club, openTab }: ClubAppScope) {
  // Called before the check for a missing club, as hooks may not be skipped between renders.
  const { query, getByType, getByKey } = useClubContent(club?.id ?? '')
  const isWide = useScreen('desktop')
  if (!club) return null
  // `||` lets an empty contact description give way to the club's general one, which `??` would
  // not do. If both are empty, the card has no text to unfold.
  const description = getByKey('contact', 'description')?.content_value || club.description
  // The side column is not kept on narrower screens here, so the player's card and the gallery
  // appear on desktop only. There the heading is hidden from sight but still gives screen readers
  // an h1, and the way back goes with the visible heading.
  return (
    <Columns
      aside={
        <>
          <OwnCard club={club} openTab={openTab} />
          <ClubGallery getByType={getByType} />
        </>
      }
    >
      {isWide ? (
        <VisuallyHidden component="h1">Контакты</VisuallyHidden>
      ) : (
        <TabHeading title="Контакты" caption={club.name} openTab={openTab} />
      )}
      <Card
        title={club.name}
        caption="Покерный клуб"
        leading={<ClubLogo club={club} size={56} radius="lg" />}
      >
        {description && (
          <Spoiler maxHeight={TWO_LINES_PX} showLabel="Читать дальше" hideLabel="Свернуть">
            <Text>
              <TypedText>{description}</TypedText>
            </Text>
          </Spoiler>
        )}
      </Card>
      <QueryState query={query} waiting={<WaitingRows count={3} />} isEmpty={() => false}>
        {() => <Contacts getByKey={getByKey} />}
      </QueryState>
    </Columns>
  )
}

function Contacts({ getByKey }: Pick<ClubContent, 'getByKey'>) {
  // Groups left without a contact are dropped, so no card has a title alone. A club that gave only
  // `phone` and `vk` gets two cards, 'Телефон' and 'Социальные сети', in the order of `GROUPS`.
  const groups = GROUPS.map(({ title, keys }) => ({
    title,
    contacts: givenContacts(getByKey, keys),
  })).filter(({ contacts }) => contacts.length)
  // The query's own empty check is switched off above, so a club with no contacts is dealt with
  // here, after the filtering.
  if (!groups.length)
    return (
      <EmptyState
        icon={Phone}
        title="Контактные данные ещё не добавлены"
        text="Администратор клуба может добавить их в настройках"
      />
    )
  return (
    <SimpleGrid minColWidth="16rem">
      {groups.map(({ title, contacts }) => (
        <Card key={title} title={title}>
          <Stack gap="xs">
            {contacts.map((contact) => (
              <ContactRow key={contact.key} contact={contact.key} value={contact.value} />
            ))}
          </Stack>
        </Card>
      ))}
    </SimpleGrid>
  )
}
