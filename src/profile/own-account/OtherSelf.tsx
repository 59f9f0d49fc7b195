import { Button, Group } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useLocation } from 'react-router'
import { openAccount } from '@/core/backend/account.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Database } from '@/core/backend/database.types.ts'
import { loadDeviceSettings, saveDeviceSettings, useDeviceSettings } from '@/core/device/settings.ts'
import { readVoucher } from '@/core/made-up-email.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, GAMES } from '@/ui/text/format.ts'

/** What is to be joined stays in this tab while he signs in to his other account. */
const JOINING = 'joining_account'
/** The players whom an account has said not to be: a club may have typed a wrong contact. */
const SOMEBODY_ELSE = 'somebody_else'
const NOBODY: Record<string, boolean> = {}

interface Joining {
  code: string
  accountId: string
  name: string
  /** By a club's own bot, which opens no account that counts elsewhere. */
  isOpenedByBot: boolean
}

type FoundSelf = Database['public']['Functions']['find_other_selves']['Returns'][number]

const readJoining = (): Joining | null => JSON.parse(sessionStorage.getItem(JOINING) ?? 'null')

/**
 * Asks whether somebody whom clubs know by the same contacts is the user, too. Of two accounts signing in to both proves it;
 * whom a club has only noted joins him with a press.
 */
export function OtherSelf({ name }: { name: string }) {
  const { user } = useAuth()
  const [joining, setJoining] = useState(readJoining)
  const forget = () => {
    sessionStorage.removeItem(JOINING)
    setJoining(null)
  }
  return joining && joining.accountId !== user?.id ? (
    <JoinAccounts joining={joining} onDone={forget} />
  ) : (
    <FoundSelves name={name} />
  )
}

const tellWaysIn = ({ isOpenedByBot }: Joining) =>
  isOpenedByBot ? 'Бот клуба его больше не откроет: входите так, как вошли сейчас' : 'Его открывают оба входа'

/** He has come from his other account. */
function JoinAccounts({ joining, onDone }: { joining: Joining; onDone: () => void }) {
  const [join, isJoining] = useWrite(
    async () => {
      await unwrap(backendClient.rpc('join_accounts', { p_code: joining.code }))
      onDone()
      await (await openAccount()).refreshSession()
      return true
    },
    {
      done: ['Теперь это один аккаунт', tellWaysIn(joining)],
      failed: 'Не удалось объединить аккаунты',
      // Whatever was read may be the other player's.
      reloads: [[]],
    },
  )
  return (
    <Card
      tone="accent"
      title="Объединить аккаунты?"
      caption={`Аккаунт «${joining.name}», из которого вы вышли, станет частью этого. ${tellWaysIn(joining)}.`}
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

function FoundSelves({ name }: { name: string }) {
  const { user } = useAuth()
  const [openId, setOpenId] = useState<string>()
  // A couple may share the device, too.
  const answers = `${SOMEBODY_ELSE} ${user?.id}`
  const somebodyElse = useDeviceSettings(() => loadDeviceSettings(answers, NOBODY))
  // The mini app would sign him in with the same account again.
  const isTelegram = useLocation().pathname.startsWith('/telegram')
  const { data: others = [] } = useQuery({
    queryKey: ['other-selves', user?.id],
    queryFn: () => unwrap(backendClient.rpc('find_other_selves')),
  })
  const found = others.find(({ id, has_account }) => !somebodyElse[id] && !(has_account && isTelegram))
  if (!found) return null
  // Whoever has typed the contacts may have written anything there.
  if (found.id !== openId)
    return (
      <Card
        tone="accent"
        title="Это тоже вы?"
        caption="Клуб знает ещё одного игрока с вашими контактами."
        actions={<Button onClick={() => setOpenId(found.id)}>Посмотреть</Button>}
      />
    )
  const answer = (isSomebodyElse: boolean) =>
    saveDeviceSettings(answers, NOBODY, { [found.id]: isSomebodyElse })
  const refuse = () => {
    answer(true)
    const undo = { label: 'Отменить', accept: () => answer(false), isUndo: true }
    toast.info(`${found.name} — это не вы`, '', undo)
  }
  return <IsThatYou name={name} found={found} onRefuse={refuse} />
}

interface IsThatYouProps {
  /** The user's own. */
  name: string
  found: FoundSelf
  onRefuse: () => void
}

function IsThatYou({ name, found, onRefuse }: IsThatYouProps) {
  const { user, signOut } = useAuth()
  const [begin, isBeginning] = useWrite(
    async () => {
      const code = await unwrap(backendClient.rpc('begin_joining'))
      if (!code || !user) throw new Refused('Клуб больше не связывает вас с этим игроком')
      const isOpenedByBot = Boolean(readVoucher(user.email)?.clubId)
      const joining: Joining = { code, accountId: user.id, name, isOpenedByBot }
      sessionStorage.setItem(JOINING, JSON.stringify(joining))
      await signOut()
    },
    { failed: 'Не удалось начать' },
  )
  const [take, isTaking] = useWrite(
    async () => {
      await unwrap(backendClient.rpc('join_noted_player', { p_player_id: found.id }))
      return true
    },
    {
      done: ['Теперь это один игрок', 'Его игры и рейтинг вошли в ваш профиль'],
      failed: 'Не удалось объединить игроков',
      reloads: [[]],
    },
  )
  const isBusy = isBeginning || isTaking
  return (
    <Card tone="accent" title={`${found.name} — это тоже вы?`} caption={describe(found)}>
      <Group gap="sm">
        {!found.obstacle && (
          <Button loading={isBusy} onClick={found.has_account ? begin : take}>
            {found.has_account ? 'Войти в тот аккаунт' : 'Да, это я'}
          </Button>
        )}
        <Button variant="default" disabled={isBusy} onClick={onRefuse}>
          Это не я
        </Button>
      </Group>
    </Card>
  )
}

function describe({ club, games_played, has_account, obstacle }: FoundSelf): string {
  if (obstacle) return `${obstacle}.`
  if (has_account) return `Клуб «${club}» знает его по вашим контактам. Войдите, и останется один игрок.`
  return [club && `Клуб «${club}»`, counted(games_played, GAMES), 'Его игры и рейтинг станут вашими.']
    .filter(Boolean)
    .join(' · ')
}
