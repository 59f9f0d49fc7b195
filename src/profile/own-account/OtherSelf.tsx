import { Button, Group } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useLocation } from 'react-router'
import { openAccount } from '@/core/backend/account.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { Card } from '@/ui/surfaces/Card.tsx'

/** What is to be joined stays in this tab while he signs in to his other account. */
const JOINING = 'joining_account'
/** The player whom the user has said not to be: a club may have typed a wrong contact. */
const SOMEBODY_ELSE = 'somebody_else'

interface Joining {
  code: string
  accountId: string
  name: string
}

const readJoining = (): Joining | null => JSON.parse(sessionStorage.getItem(JOINING) ?? 'null')

/** Offers to join two accounts when a club knows their contacts as those of one player. Signing in to both proves it. */
export function OtherSelf({ name }: { name: string }) {
  const { user, signOut } = useAuth()
  const [joining, setJoining] = useState(readJoining)
  const [somebodyElse, setSomebodyElse] = useState(() => localStorage.getItem(SOMEBODY_ELSE))
  // The mini app would sign him in with the same account again.
  const isTelegram = useLocation().pathname.startsWith('/telegram')
  const { data: found } = useQuery({
    queryKey: ['other-self', user?.id],
    queryFn: async () => (await unwrap(backendClient.rpc('find_other_self')))[0] ?? null,
    enabled: !isTelegram,
  })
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
  if (!found || found.name === somebodyElse) return null
  const refuse = () => {
    localStorage.setItem(SOMEBODY_ELSE, found.name)
    setSomebodyElse(found.name)
  }
  return (
    <Card
      tone="accent"
      title={`${found.name} — это тоже вы?`}
      caption={`Клуб «${found.club}» знает его по вашим контактам. Войдите, и останется один игрок.`}
    >
      <Group gap="sm">
        <Button loading={isBeginning} onClick={begin}>
          Войти в тот аккаунт
        </Button>
        <Button variant="default" disabled={isBeginning} onClick={refuse}>
          Это не я
        </Button>
      </Group>
    </Card>
  )
}
