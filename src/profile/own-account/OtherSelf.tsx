import { Button, Group } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useLocation } from 'react-router'
import { openAccount } from '@/core/backend/account.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { loadDeviceSettings, saveDeviceSettings, useDeviceSettings } from '@/core/device/settings.ts'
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
}

const readJoining = (): Joining | null => JSON.parse(sessionStorage.getItem(JOINING) ?? 'null')

/**
 * Asks whether somebody whom clubs know by the same contacts is the user, too. Of two accounts signing in to both proves it;
 * whom a club has only noted joins him with a press.
 */
export function OtherSelf({ name }: { name: string }) {
  const { user, signOut } = useAuth()
  const [joining, setJoining] = useState(readJoining)
  const [isShown, setIsShown] = useState(false)
  // A couple may share the device, too.
  const answers = `${SOMEBODY_ELSE} ${user?.id}`
  const somebodyElse = useDeviceSettings(() => loadDeviceSettings(answers, NOBODY))
  // The mini app would sign him in with the same account again.
  const isTelegram = useLocation().pathname.startsWith('/telegram')
  const { data: others = [] } = useQuery({
    queryKey: ['other-selves', user?.id],
    queryFn: () => unwrap(backendClient.rpc('find_other_selves')),
  })
  const found = others.find(({ id, has_account }) => !somebodyElse[id ?? ''] && !(has_account && isTelegram))
  const forget = () => {
    sessionStorage.removeItem(JOINING)
    setJoining(null)
  }
  const [begin, isBeginning] = useWrite(
    async () => {
      const code = await unwrap(backendClient.rpc('begin_joining'))
      if (!code || !user) throw new Refused('Клуб больше не связывает вас с этим игроком')
      sessionStorage.setItem(JOINING, JSON.stringify({ code, accountId: user.id, name } satisfies Joining))
      await signOut()
    },
    { failed: 'Не удалось начать' },
  )
  const [join, isJoining] = useWrite(
    async (p_code: string) => {
      await unwrap(backendClient.rpc('join_accounts', { p_code }))
      forget()
      await (await openAccount()).refreshSession()
      return true
    },
    {
      done: ['Теперь это один аккаунт', 'Его открывают оба входа'],
      failed: 'Не удалось объединить аккаунты',
      // Whatever was read may be the other player's.
      reloads: [[]],
    },
  )
  const [take, isTaking] = useWrite(
    async (p_player_id: string) => {
      await unwrap(backendClient.rpc('join_noted_player', { p_player_id }))
      setIsShown(false)
      return true
    },
    {
      done: ['Теперь это один игрок', 'Его игры и рейтинг вошли в ваш профиль'],
      failed: 'Не удалось объединить игроков',
      reloads: [[]],
    },
  )
  if (joining && joining.accountId !== user?.id)
    return (
      <Card
        tone="accent"
        title="Объединить аккаунты?"
        caption={`Аккаунт «${joining.name}», из которого вы вышли, станет частью этого. Оба входа откроют одного игрока.`}
      >
        <Group gap="sm">
          <Button loading={isJoining} onClick={() => join(joining.code)}>
            Объединить
          </Button>
          <Button variant="default" disabled={isJoining} onClick={forget}>
            Не нужно
          </Button>
        </Group>
      </Card>
    )
  if (!found?.id) return null
  const { id, name: otherName, club, games_played, has_account, obstacle } = found
  // Whoever has typed the contacts may have written anything there.
  if (!isShown)
    return (
      <Card
        tone="accent"
        title="Это тоже вы?"
        caption="Клуб знает ещё одного игрока с вашими контактами."
        actions={<Button onClick={() => setIsShown(true)}>Посмотреть</Button>}
      />
    )
  const isBusy = isBeginning || isTaking
  const answer = (isSomebodyElse: boolean) => saveDeviceSettings(answers, NOBODY, { [id]: isSomebodyElse })
  const refuse = () => {
    setIsShown(false)
    answer(true)
    const undo = { label: 'Отменить', accept: () => answer(false), isUndo: true }
    toast.info(`${otherName} — это не вы`, '', undo)
  }
  return (
    <Card
      tone="accent"
      title={`${otherName} — это тоже вы?`}
      caption={
        obstacle
          ? `${obstacle}.`
          : has_account
            ? `Клуб «${club}» знает его по вашим контактам. Войдите, и останется один игрок.`
            : [
                club && `Клуб «${club}»`,
                counted(games_played ?? 0, GAMES),
                'Его игры и рейтинг станут вашими.',
              ]
                .filter(Boolean)
                .join(' · ')
      }
    >
      <Group gap="sm">
        {!obstacle && (
          <Button loading={isBusy} onClick={() => (has_account ? begin() : take(id))}>
            {has_account ? 'Войти в тот аккаунт' : 'Да, это я'}
          </Button>
        )}
        <Button variant="default" disabled={isBusy} onClick={refuse}>
          Это не я
        </Button>
      </Group>
    </Card>
  )
}
