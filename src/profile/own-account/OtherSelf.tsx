/*
 * Lets a user merge with another player whom clubs know by the same contacts. A player without an
 * account is joined on the spot, after a check that the two names fit one person. For one with an
 * account, a code is fetched and kept on the device, the user signs out and signs in to the other
 * account, and the kept code then brings up the card that completes the merge. A refusal is
 * recorded as an answer that can be taken back, at once from the toast or later from the list of
 * refused players.
 */
import { Anchor, Button, Group, Text } from '@mantine/core'
import { useState } from 'react'
import { useLocation } from 'react-router'
import { openAccount } from '@/core/backend/account.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { readVoucher } from '@/core/made-up-email.ts'
import { useAuth } from '@/core/session/session.tsx'
import { forgetJoining, type Joining, keepJoining, readJoining } from '@/core/sign-in/begun-joining.ts'
import { signInAddress } from '@/core/sign-in/next-page.ts'
import { areOnePerson, joinByCode } from '@/core/sign-in/one-person.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { hearClubs } from '@/player/clubs.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, GAMES } from '@/ui/text/format.ts'
import { type Found, useOtherSelves } from './other-selves.ts'

/**
 * Asks whether somebody whom clubs know by the same contacts is the user, too. Of two accounts signing in to both proves it;
 * whom a club has only noted joins him with a press.
 */
export function OtherSelf({ name }: { name: string }) {
  const { user } = useAuth()
  // Read once, on mounting. After that the state decides which card is drawn, so forgetting has to
  // clear both the stored copy and the state.
  const [joining, setJoining] = useState(() => readJoining(user))
  const { asked } = useOtherSelves()
  const forget = () => {
    forgetJoining()
    setJoining(null)
  }
  // A joining already begun goes before new questions, and those come one at a time. The key gives
  // the next found player a fresh, closed card.
  return joining ? (
    <JoinAccounts joining={joining} onDone={forget} />
  ) : (
    asked[0] && <FoundSelf key={asked[0].id} name={name} found={asked[0]} />
  )
}

const tellWaysIn = ({ isOpenedByBot }: Joining) =>
  isOpenedByBot ? 'Бот клуба его больше не откроет: входите так, как вошли сейчас' : 'Его открывают оба входа'

/** He has come from his other account. */
function JoinAccounts({ joining, onDone }: { joining: Joining; onDone: () => void }) {
  const [join, isJoining] = useWrite(
    async () => {
      // If this throws, the kept code is not forgotten and the card stays for another try. Once it
      // has answered, yes or no, the code is dropped.
      const isJoined = await joinByCode(backendClient, joining.code)
      onDone()
      if (!isJoined) return false
      // The merge changes the account under the running session, so the session is renewed before
      // success is reported.
      await (await openAccount()).refreshSession()
      return true
    },
    {
      // A false result gives no success message.
      done: (isJoined) => (isJoined ? ['Теперь это один аккаунт', tellWaysIn(joining)] : undefined),
      failed: 'Не удалось объединить аккаунты',
      // Whatever was read may be the other player's.
      reloads: [[]],
    },
  )
  return (
    <Card
      tone="accent"
      title="Объединить аккаунты?"
      caption={`Аккаунт «${joining.name}», из которого вы вышли, станет частью этого, и разделить их будет нельзя. ${tellWaysIn(joining)}.`}
    >
      <Group gap="sm">
        <Button loading={isJoining} onClick={join}>
          Объединить
        </Button>
        <Button variant="default" disabled={isJoining} onClick={onDone}>
          Не нужно
        </Button>
      </Group>
    </Card>
  )
}

interface FoundSelfProps {
  /** The user's own. */
  name: string
  found: Found
}

export function FoundSelf({ name, found }: FoundSelfProps) {
  // The first card tells just the number of games; the name and the clubs appear after a press.
  const [isOpen, setIsOpen] = useState(false)
  // Whoever has typed the contacts may have written anything there.
  return isOpen ? (
    <IsThatYou name={name} found={found} />
  ) : (
    <Card
      tone="accent"
      title="Это тоже вы?"
      caption={`Клуб знает ещё одного игрока с вашими контактами.${
        found.games_played ? ` У него ${counted(found.games_played, GAMES)}.` : ''
      }`}
      actions={<Button onClick={() => setIsOpen(true)}>Посмотреть</Button>}
    />
  )
}

function IsThatYou({ name, found }: FoundSelfProps) {
  const { id, clubs, has_account, is_alike, obstacle } = found
  const { user, signOut } = useAuth()
  const { answer } = useOtherSelves()
  // There he is signed in with the same account again.
  const isInMiniApp = useLocation().pathname.startsWith('/telegram')
  // Order matters here: the code is fetched while the user is still signed in, then kept, and
  // signing out comes last. A refusal is thrown before anything is kept, so the user stays signed
  // in and can go on as before.
  const [begin, isBeginning] = useWrite(
    async () => {
      const code = await unwrap(backendClient.rpc('begin_joining'))
      if (!code || !user) throw new Refused('Клуб больше не связывает вас с этим игроком')
      // Kept along with the code because, after signing out, this account's address is no longer
      // at hand to tell how it was opened.
      const isOpenedByBot = Boolean(readVoucher(user.email)?.clubId)
      keepJoining({ code, accountId: user.id, name, isOpenedByBot })
      await signOut()
    },
    { failed: 'Не удалось начать' },
  )
  const [take, isTaking] = useWrite(
    async () => {
      // Needs no second sign-in, so this path is offered just for players without an account.
      await unwrap(backendClient.rpc('join_noted_player', { p_player_id: id }))
      // He has just read who has entered him.
      hearClubs(clubs.map((club) => club.id))
      return true
    },
    {
      done: [
        'Теперь это один игрок',
        `Его игры и рейтинг${clubs.length ? ` в ${nameClubs(clubs, 'клубе', 'клубах')}` : ''} теперь ваши`,
      ],
      failed: 'Не удалось объединить игроков',
      reloads: [[]],
    },
  )
  const takeOwn = async () => {
    // Names already marked as alike skip the further check. It has three outcomes: true joins,
    // false counts as «Это не я», and anything else leaves the card as it was, with nothing
    // recorded.
    const isOne = is_alike || (await areOnePerson(name, found.name))
    if (isOne) take()
    else if (isOne === false) refuse()
  }
  const refuse = () => {
    // The answer is recorded at once, and the toast's undo records the opposite one.
    answer(found, true)
    const undo = { label: 'Отменить', accept: () => answer(found, false), isUndo: true }
    toast.info(`${found.name} — это не вы`, '', undo)
  }
  const isBusy = isBeginning || isTaking
  return (
    <Card tone="accent" title={`${found.name} — это тоже вы?`} caption={describe(found, isInMiniApp)}>
      <Group gap="sm">
        {has_account && isInMiniApp ? (
          <Button component="a" href={signInAddress('/profile')} target="_blank">
            Открыть в браузере
          </Button>
        ) : (
          !obstacle && (
            <Button loading={isBusy} onClick={has_account ? begin : takeOwn}>
              {has_account ? 'Войти в тот аккаунт' : 'Да, это я'}
            </Button>
          )
        )}
        <Button variant="default" disabled={isBusy} onClick={refuse}>
          Это не я
        </Button>
      </Group>
    </Card>
  )
}

/**
 * Picks the caption by the same order as the buttons in IsThatYou: the browser link in the mini
 * app comes before an obstacle, and an obstacle before either way of joining. Changing one order
 * without the other would put a text beside a button it doesn't explain.
 */
function describe(
  { club, clubs, games_played, has_account, has_joined, obstacle }: Found,
  isInMiniApp: boolean,
) {
  if (has_account && isInMiniApp)
    return `Клуб «${club}» знает его по вашим контактам. Войдите в браузере через Telegram: профиль там скажет, как остаться одним игроком.`
  if (obstacle) return `${obstacle}.`
  if (has_account) return `Клуб «${club}» знает его по вашим контактам. Войдите, и останется один игрок.`
  // Both phrases must agree in number with the clubs, which are named at the start of the same
  // caption.
  const [there, giver] =
    clubs.length > 1 ? ['в клубах', 'смогут только они'] : ['в клубе', 'сможет только клуб']
  const gain = `Его игры и рейтинг${has_joined ? '' : ` ${there}`} станут вашими, и вернуть их ${giver}.`
  // Zero counts are dropped by the filter: with no clubs and no games just the last sentence is
  // left. With clubs A and B and games played, it reads «Клубы «A», «B»», then the games, then the
  // gain, parted by dots.
  const facts = [
    clubs.length && nameClubs(clubs, 'Клуб', 'Клубы'),
    games_played && counted(games_played, GAMES),
    gain,
  ]
  return facts.filter(Boolean).join(' · ')
}

/**
 * The caller passes both forms in the case its sentence needs: for one club A, 'клубе' and
 * 'клубах' give «клубе «A»», and for A and B «клубах «A», «B»».
 */
const nameClubs = (clubs: Found['clubs'], one: string, several: string) =>
  `${clubs.length > 1 ? several : one} ${clubs.map(({ name }) => `«${name}»`).join(', ')}`

/** Whoever pressed «Это не я» by mistake finds the way back for as long as a club knows them by the same contacts. */
export function RefusedSelves() {
  // Taking an answer back records false for that player, the same call that the toast's undo
  // makes.
  const { refused, answer } = useOtherSelves()
  return refused.map((found) => (
    <Text key={found.id} size="sm" c="dimmed">
      Вы ответили, что {found.name} — это не вы.{' '}
      <Anchor component="button" inherit onClick={() => answer(found, false)}>
        Изменить ответ
      </Anchor>
    </Text>
  ))
}
