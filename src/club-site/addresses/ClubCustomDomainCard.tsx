/*
 * Lets a club's managers connect a domain of their own, or disconnect it. The card picks its
 * content from the club record: a verified domain shows ConnectedDomain, anything else shows
 * Setup. Setup runs in two steps, as a domain can be connected only after a DNS check that passed
 * for exactly the text now in the field. Both writes reload the user's club data, from which a
 * changed record can bring up the other part.
 */
import { Alert, Button, Group, Text, TextInput } from '@mantine/core'
import { useState } from 'react'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useIsClubManager } from '@/core/session/own-clubs.ts'
import { toTypedDomain } from '@/core/site/domain-name.ts'
import { SERVER_ADDRESS } from '@/core/site/settings.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { CopyField } from '@/ui/copying/CopyField.tsx'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { useLasting } from '@/ui/dialogs/left.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { useClubBot } from '../telegram/use-telegram-settings.ts'
import { connectDomain, disconnectDomain, opensSafely, verifyDns } from './actions.ts'
import classes from './addresses.module.css'

interface CustomDomainCardProps {
  club: { id: string; custom_domain: string | null; custom_domain_verified: boolean }
}

/** The domain that belongs to the club itself and leads to its site. */
export function ClubCustomDomainCard({ club }: CustomDomainCardProps) {
  // A domain that is stored but not verified still leads to Setup, not to the connected view.
  const { custom_domain: domain, custom_domain_verified: isVerified } = club
  const mayChange = useIsClubManager(club.id)
  return (
    <Card title="Свой домен">
      {!mayChange ? (
        <Text c="dimmed">Свой домен подключают владелец и администраторы клуба.</Text>
      ) : domain && isVerified ? (
        <ConnectedDomain clubId={club.id} domain={domain} />
      ) : (
        <Setup club={club} />
      )}
    </Card>
  )
}

function ConnectedDomain({ clubId, domain }: { clubId: string; domain: string }) {
  // The hint about Telegram waits for this query to succeed, so nobody is told to connect a bot
  // while it is still unknown whether there is one.
  const bot = useClubBot(clubId)
  const [disconnect, isDisconnecting] = useWrite(() => disconnectDomain(clubId), {
    reloads: [USER_CLUB_KEY],
    done: 'Домен отключен',
    failed: 'Ошибка отключения домена',
  })
  // Nothing is sent unless the dialog is confirmed, because the club's site stops opening at this
  // address.
  const handleDisconnect = async () => {
    const isSure = await confirm({
      title: 'Отключить домен?',
      text: `Сайт клуба больше не откроется по адресу ${toTypedDomain(domain)}.`,
      action: 'Отключить',
      danger: true,
    })
    if (isSure) await disconnect()
  }
  return (
    <>
      <CopyField label="Подключен" value={`https://${toTypedDomain(domain)}`} />
      {bot.isSuccess && (
        <Text c="dimmed">
          {bot.data?.token_stored
            ? 'Чтобы игроки входили здесь через Telegram, укажите боту клуба этот домен: команда /setdomain у @BotFather.'
            : 'Чтобы игроки входили здесь через Telegram, подключите клубу своего бота: вкладка «Telegram».'}
        </Text>
      )}
      <Button
        color="danger"
        variant="light"
        loading={isDisconnecting}
        onClick={handleDisconnect}
        style={{ alignSelf: 'start' }}
      >
        Отключить домен
      </Button>
    </>
  )
}

/** As it is being typed; of a pasted address only the host remains. */
const cleanDomain = (typed: string) =>
  typed
    .toLowerCase()
    .replace(/^\s*https?:\/\/|[/?#].*$/g, '')
    .replace(/[^\p{L}\p{N}.-]/gu, '')

/**
 * An answer is kept together with the domain it was given for, so that it can't be taken for an
 * answer about another.
 */
interface Check {
  domain: string
  valid: boolean
  message: string
}

function Setup({ club }: CustomDomainCardProps) {
  const [domain, setDomain] = useLasting('domain', toTypedDomain(club.custom_domain ?? ''))
  // Check a.ru, then type ab.ru: the domains differ, the message goes and the connect button is
  // disabled. Typing a.ru again brings the same answer back without a new request.
  const [checked, setChecked] = useState<Check>()
  // Another one may have been typed meanwhile.
  const check = checked?.domain === domain ? checked : undefined
  const [verify, isVerifying] = useWrite(() => verifyDns(club.id, domain), {
    failed: 'Ошибка проверки DNS',
  })
  // The result is whether the domain opens over https, and it only chooses the message: by then
  // the domain has been saved in both cases.
  const [connect, isConnecting] = useWrite(
    async () => {
      const { success, message } = await connectDomain(club.id, domain)
      // An answer without success is not an exception by itself. Throwing here keeps the write
      // from counting as done, and carries the service's own explanation if it gave one.
      if (!success) throw new Refused(message ?? 'Ошибка подключения')
      // A failed or timed-out request gives false rather than an error, so a missing certificate
      // doesn't turn a saved domain into a failure. The wait can last up to eight seconds, and the
      // write isn't finished until it ends.
      return opensSafely(domain)
    },
    {
      reloads: [USER_CLUB_KEY],
      done: (isOpen) =>
        isOpen
          ? 'Домен подключен!'
          : [
              'Домен сохранён',
              'По https он ещё не открывается: нужен сертификат. Его выпускает тот, кто ведёт сервер',
            ],
      failed: 'Ошибка подключения домена',
    },
  )
  const handleVerify = async () => {
    const answer = await verify()
    // Without an answer there is nothing to record, and the earlier check stays as it was.
    if (!answer) return
    // The field is optional in the answer, and a missing one counts as not valid.
    const valid = Boolean(answer.valid)
    // This domain is the one from the render in which the button was pressed. If the field has
    // changed since, the answer is stored under the old text and stays hidden.
    setChecked({
      domain,
      valid,
      message: answer.message ?? (valid ? 'DNS настроен правильно' : 'DNS не настроен'),
    })
  }
  return (
    <>
      <div>
        Инструкция по настройке:
        <ol className={classes.steps}>
          <li>Перейдите в DNS-панель вашего домена</li>
          <li>
            Создайте <code>A</code>-запись:
            <dl className={classes.record}>
              <dt>Тип:</dt>
              <dd>A</dd>
              <dt>Хост:</dt>
              <dd>@</dd>
              <dt>Значение:</dt>
              <dd>{SERVER_ADDRESS}</dd>
            </dl>
          </li>
          <li>Дождитесь применения (до 72 часов) и нажмите «Проверить DNS»</li>
        </ol>
      </div>
      <TextInput
        label="Домен"
        placeholder="club.example.ru"
        inputMode="url"
        autoCapitalize="none"
        autoComplete="off"
        spellCheck={false}
        value={domain}
        onChange={(event) => setDomain(cleanDomain(event.currentTarget.value))}
      />
      {check && (
        <Alert color={check.valid ? 'live' : 'warning'} role="status">
          {check.message}
        </Alert>
      )}
      <Group gap="sm">
        <Button variant="default" loading={isVerifying} disabled={!domain} onClick={handleVerify}>
          Проверить DNS
        </Button>
        <Button loading={isConnecting} disabled={!check?.valid} onClick={connect}>
          Подключить домен
        </Button>
      </Group>
    </>
  )
}
