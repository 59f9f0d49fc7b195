/*
 * Shows the ways by which the signed-in user gets into his account and lets him add, change, drop
 * or keep them. The list comes from get_sign_in_ways and is split into the ways in force, which
 * become rows, and one that is still coming, which is told in a sentence with its own button.
 * Buttons lead to useWayChanges, which asks first, then calls the backend and names the list's key
 * for reloading. Adding an email or a phone happens in two dialogs over the same card. The session
 * is refreshed after a way is dropped, because the user's email in it takes part in both the
 * list's key and the choice of buttons.
 */
import { Button, Group, Text } from '@mantine/core'
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { Mail, Phone, Send, UserRound } from 'lucide-react'
import { Suspense } from 'react'
import { openAccount } from '@/core/backend/account.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { readVoucher } from '@/core/made-up-email.ts'
import { useAuth } from '@/core/session/session.tsx'
import { AddEmail } from '@/core/sign-in/forms/AddEmail.tsx'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { StillRowList } from '@/ui/lists/StillRowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { OTHER_SELVES_KEY } from './other-selves.ts'
import { askAbout, describeComing, factsOf, goesLater, type SignInWay, titleOfWay } from './ways.ts'

/**
 * Its code is imported apart from this card, so the Suspense around it below has to stay: that
 * shows the waiting state until the form has come.
 */
const AddPhone = lazyPart(() => import('./AddPhone.tsx'))

const ICONS: Record<string, typeof Mail> = { email: Mail, telegram: Send, phone: Phone, vk: UserRound }

/**
 * The start of the list's key. The query adds the user's id and addresses to it, and invalidating
 * this short key reaches them all, since query keys match by their beginning.
 */
const WAYS_KEY = ['sign-in-ways']

/**
 * A way with the id that the row list works by; it is filled from the address, where the ways are
 * gathered.
 */
type ListedWay = SignInWay & { id: string }

/** Removes a way to sign in, or keeps one that is to go: then nobody stays signed in elsewhere. */
function useWayChanges() {
  // isDropping is called with a way, so that the one button pressed shows its progress; isLeaving
  // below is a plain flag, as signing out elsewhere concerns no single row.
  const [drop, , isDropping] = useWrite(
    async (way: ListedWay) => {
      // The way is named to the backend by its address, not by its kind. This has to finish before
      // the session is refreshed, or the new session could still carry what is being dropped.
      await unwrap(backendClient.rpc('drop_sign_in_way', { p_address: way.address }))
      // It still says by which address he came.
      await (await openAccount()).refreshSession()
      return way
    },
    {
      // The message follows goesLater: a way in force without came_at is told to stop soon, while
      // one with came_at, or one that is still coming, is told to open the account no more.
      done: (way) =>
        [
          goesLater(way)
            ? 'Этот вход скоро перестанет открывать аккаунт'
            : 'Этот вход не открывает ваш аккаунт',
          way.name ?? '',
        ] as const,
      failed: 'Не удалось убрать вход',
      reloads: [WAYS_KEY],
    },
  )
  const [leaveOthers, isLeaving] = useWrite(
    async () => {
      await unwrap(backendClient.rpc('sign_others_out'))
      return true
    },
    {
      done: 'На других устройствах вы вышли',
      failed: 'Не удалось выйти на других устройствах',
      reloads: [WAYS_KEY],
    },
  )
  // Each of these asks first, and the && ends it with false when the answer is no, so that nothing
  // is sent.
  return {
    isDropping,
    isLeaving,
    drop: async (way: ListedWay) => (await confirm(askAbout(way))) && drop(way),
    // No request names the way: what is sent is the same sign_others_out as for leaving other
    // devices, and the list is reloaded after it. The way itself serves for the title of the
    // question.
    keep: async (way: SignInWay) =>
      (await confirm({
        title: `Оставить вход «${titleOfWay(way)}»?`,
        text: 'На всех других устройствах придётся войти заново.',
        action: 'Оставить',
      })) && leaveOthers(),
    // For a number that somebody else asks to have opened for him. It too goes through
    // leaveOthers; the name is there so that the question can say which number is meant.
    keepOut: async ({ name }: SignInWay) =>
      (await confirm({
        title: 'Не открывать аккаунт по номеру?',
        text: `Его просит открыть тот, у кого сейчас ${name}. На всех других устройствах придётся войти заново.`,
        action: 'Не открывать',
      })) && leaveOthers(),
    leaveOthers: async () =>
      (await confirm({
        title: 'Выйти на других устройствах?',
        text: 'Например, на потерянном телефоне. Здесь вы останетесь.',
        action: 'Выйти',
      })) && leaveOthers(),
  }
}

/** What opens the account, so that its owner finds and removes what isn't his. */
export function OwnAccount() {
  const { user } = useAuth()
  const form = useDialog('email')
  const phoneForm = useDialog('phone')
  const queries = useQueryClient()
  // The user's email and new_email are in the key, so a changed address fetches the list anew. The
  // data from before stands in meanwhile; without it the new key would start empty and the card
  // would vanish, along with a dialog open in it.
  const { data } = useQuery({
    queryKey: [...WAYS_KEY, user?.id, user?.email, user?.new_email],
    queryFn: () => unwrap(backendClient.rpc('get_sign_in_ways')),
    placeholderData: (before) => before,
  })
  // isLeaving disables the keeping, refusing and signing-out buttons together, since all three
  // send the same request.
  const { isDropping, isLeaving, drop, keep, keepOut, leaveOthers } = useWayChanges()
  // Nothing is shown until there is a list, which differs from an empty list: that one goes on and
  // gets its own text. Hooks have to stay above this line, as React needs them called in the same
  // order at each render.
  if (!data) return null
  const all = data.map((way): ListedWay => ({ ...way, id: way.address ?? '' }))
  // A coming address opens nothing yet, so it gets no row and doesn't count for hasEmail. With one
  // phone in force and an email coming, ways holds the phone, hasEmail is false, and the button
  // offers to refuse the coming one instead of adding another.
  const ways = all.filter(({ is_coming }) => !is_coming)
  const coming = all.find(({ is_coming }) => is_coming)
  const hasEmail = ways.some(({ way }) => way === 'email')
  const numbers = ways.filter(({ way }) => way === 'phone').map(({ name }) => name)
  const phoneTitle = numbers.length ? 'Сменить телефон' : 'Добавить телефон'
  // Its club could sign in as well, so an address takes its place first.
  const isOpenedByClub = Boolean(readVoucher(user?.email)?.clubId)
  // The texts depend on different lists. An empty data means that nothing but this browser knows
  // the user, and the button for other devices is hidden too. The advice about a lone number needs
  // the length check, because every() is true for an empty array. The offer to join accounts waits
  // until there is neither an email nor a coming address.
  return (
    <Card title="Вход в аккаунт">
      <StillRowList rows={ways}>
        {(way, hasLeft) => {
          // A way of an unlisted kind, or of none, gets the general person icon.
          const Icon = ICONS[way.way ?? ''] ?? UserRound
          // A row has at most one button, and the order decides which: leaves_at comes before
          // opens_at, and can_go is looked at last. A way with both leaves_at and can_go therefore
          // offers to be kept, not removed again.
          return (
            <Row
              key={way.address}
              hasLeft={hasLeft}
              leading={<Icon size={20} aria-hidden />}
              title={titleOfWay(way)}
              caption={factsOf(way).map((fact) => (
                <span key={fact} style={{ overflowWrap: 'anywhere', minWidth: 0 }}>
                  {fact}
                </span>
              ))}
              actions={
                way.leaves_at ? (
                  <Button variant="default" disabled={isLeaving} onClick={() => keep(way)}>
                    Оставить
                  </Button>
                ) : way.opens_at ? (
                  <Button variant="default" disabled={isLeaving} onClick={() => keepOut(way)}>
                    Это не я
                  </Button>
                ) : (
                  way.can_go && (
                    <Button variant="default" loading={isDropping(way)} onClick={() => drop(way)}>
                      Убрать
                    </Button>
                  )
                )
              }
            />
          )
        }}
      </StillRowList>
      {!data.length && (
        <Text>Вас знает только этот браузер. С email и паролем вы войдёте с любого устройства.</Text>
      )}
      {ways.length > 0 && ways.every(({ way }) => way === 'phone') && (
        <Text>
          Добавьте email, чтобы войти и без этого номера: потерянный номер со временем получает другой
          человек.
        </Text>
      )}
      {!hasEmail && !coming && (
        <Text>Уже есть аккаунт с email? Добавьте тот же email, и аккаунты станут одним.</Text>
      )}
      {coming && <Text style={{ overflowWrap: 'anywhere' }}>{describeComing(coming)}</Text>}
      <Group gap="sm">
        {coming ? (
          <Button variant="default" loading={isDropping(coming)} onClick={() => drop(coming)}>
            Отказаться от неё
          </Button>
        ) : (
          <Button variant="default" onClick={() => form.open()}>
            {hasEmail ? 'Сменить email' : 'Добавить email'}
          </Button>
        )}
        {!isOpenedByClub && (
          <Button variant="default" onClick={() => phoneForm.open()}>
            {phoneTitle}
          </Button>
        )}
        {data.length > 0 && (
          <Button variant="default" disabled={isLeaving} onClick={leaveOthers}>
            Выйти на других устройствах
          </Button>
        )}
      </Group>
      <Modal
        opened={form.isOpen}
        onClose={form.close}
        size="sm"
        title={hasEmail ? 'Сменить email' : 'Добавить email'}
      >
        <AddEmail
          isFirst
          isChange={hasEmail}
          action={hasEmail ? 'Сменить' : 'Добавить'}
          onAdded={form.close}
        />
      </Modal>
      <Modal opened={phoneForm.isOpen} onClose={phoneForm.close} size="sm" title={phoneTitle}>
        <Suspense fallback={<WaitingState />}>
          <AddPhone
            numbers={numbers}
            onDone={() => {
              // The dialog closes at once, and the two lists reload behind it without being waited
              // for.
              phoneForm.close()
              // Clubs may know somebody by that number.
              for (const queryKey of [WAYS_KEY, OTHER_SELVES_KEY]) queries.invalidateQueries({ queryKey })
            }}
          />
        </Suspense>
      </Modal>
    </Card>
  )
}
