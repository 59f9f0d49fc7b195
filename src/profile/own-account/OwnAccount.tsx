import { Button } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { Mail, Phone, Send, UserRound } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'

const WAYS = {
  email: { title: 'Email', Icon: Mail },
  telegram: { title: 'Telegram', Icon: Send },
  phone: { title: 'Телефон', Icon: Phone },
  vk: { title: 'VK', Icon: UserRound },
}

const WAYS_KEY = ['sign-in-ways']

/** Which ways open the account, so that its owner finds the one that isn't his. */
export function OwnAccount() {
  const { user } = useAuth()
  const { data: ways = [] } = useQuery({
    queryKey: [...WAYS_KEY, user?.id, user?.email],
    queryFn: () => unwrap(backendClient.rpc('get_sign_in_ways')),
  })
  const [drop, isDropping] = useWrite(
    (p_address: string) => unwrap(backendClient.rpc('drop_sign_in_way', { p_address })),
    {
      done: 'Этот вход больше не открывает ваш аккаунт',
      failed: 'Не удалось убрать вход',
      reloads: [WAYS_KEY],
    },
  )
  if (!ways.length) return null
  return (
    <Card title="Вход в аккаунт">
      <RowList rows={ways}>
        {({ address, way, name, can_go }) => {
          const { title, Icon } = WAYS[way as keyof typeof WAYS]
          const ask = async () =>
            (await confirm({
              title: `Убрать вход «${[title, name].filter(Boolean).join(' ')}»?`,
              text: 'Кто входил так, выйдет на всех устройствах. Ваш email и пароль останутся.',
              action: 'Убрать',
              danger: true,
            })) && drop(address)
          return (
            <Row
              key={address}
              leading={<Icon size={20} aria-hidden />}
              title={title}
              caption={name}
              actions={
                can_go && (
                  <Button variant="default" disabled={isDropping} onClick={ask}>
                    Убрать
                  </Button>
                )
              }
            />
          )
        }}
      </RowList>
    </Card>
  )
}
