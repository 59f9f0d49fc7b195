/*
 * Gives the signed-in account an email and a password, or only another email when `isChange` is
 * set. A submit first tries to add the address. If another account holds it, the form remembers
 * that address in `taken`, turns into an offer to join both accounts, and the next submit with the
 * same address joins them by that account's password. Whoever has forgotten that password can have
 * a reset letter sent, with a joining code kept beforehand. While an added address waits for its
 * letter, a notice stands in place of the form.
 */
import { Button, PasswordInput, Stack, Text, TextInput } from '@mantine/core'
import { useLasting } from '@/ui/dialogs/left.ts'
import { backendClient } from '../../backend/backend-client.ts'
import { SubmitForm } from '../../forms/SubmitForm.tsx'
import { useSubmitForm } from '../../forms/use-submit-form.ts'
import { accountName, NAMELESS } from '../../session/player-record.ts'
import { useAuth } from '../../session/session.tsx'
import { useWrite } from '../../writing/use-write.ts'
import { Refused, unwrap } from '../../writing/write.ts'
import { keepJoining } from '../begun-joining.ts'
import { addEmail, type Credentials, readEmail, sendResetLetter } from '../email-accounts.ts'
import { checkEmail, checkNewPassword } from './checks.ts'

interface AddEmailFormProps {
  action: string
  isChange?: boolean
  /** Whoever has opened it wants to type at once. */
  isFirst?: boolean
  onAdded?(): void
}

/**
 * Handed to addEmail as the text of its refusal and compared with the error message in `add`, so
 * both places have to use this one constant.
 */
const TAKEN = 'Этот email уже занят'

export default function AddEmailForm({ action, isChange, isFirst, onAdded }: AddEmailFormProps) {
  const { user } = useAuth()
  const [sentTo, setSentTo] = useLasting<string | undefined>('letter', undefined)
  /** The address of another account, probably his own. */
  const [taken, setTaken] = useLasting<string | undefined>('taken email', undefined)

  // Resolves to 'waits' when a letter has to be answered, 'added' when the address counts at once,
  // and 'taken' when another account has it. 'taken' is returned, not thrown, so that the form
  // goes on to the offer to join.
  const add = async ({ email, password }: Credentials) => {
    try {
      return (await addEmail(isChange ? { email } : { email, password }, TAKEN)) ? 'waits' : 'added'
    } catch (error) {
      // A change of address shows no password field, so there is nothing to join with, and a taken
      // address stays a plain refusal. So does every other error.
      if (isChange || !(error instanceof Refused) || error.message !== TAKEN) throw error
      setTaken(email)
      return 'taken'
    }
  }
  // `openBeside` goes in as a callback, so joinAccount decides whether and when the other account
  // is opened with the typed password.
  const join = async (account: Credentials) => {
    const { joinAccount, openBeside } = await import('../join-accounts.ts')
    return (await joinAccount(readEmail(account.email), () => openBeside(account))) ? 'joined' : 'apart'
  }
  const form = useSubmitForm({
    stored: { email: '', password: '' },
    isFleeting: true,
    validate: { email: checkEmail, password: isChange ? () => null : checkNewPassword },
    submit: (_, account) => (account.email === taken ? join(account) : add(account)),
    onDone(outcome, { email }) {
      setSentTo(outcome === 'waits' ? email : undefined)
      if (outcome === 'added' || outcome === 'joined') onAdded?.()
    },
    done: (outcome) =>
      outcome === 'added'
        ? ['Игрок сохранён', 'Входите с этим email на любом устройстве']
        : outcome === 'joined'
          ? ['Теперь это один аккаунт', 'Входите с этим email на любом устройстве']
          : undefined,
    failed: 'Не удалось сохранить email',
  })
  const [sendLetter, isSending] = useWrite(
    async () => {
      const email = readEmail(form.values.email)
      // Opened on this device, the letter leads out of the present account.
      const code = await unwrap(backendClient.rpc('begin_joining', { p_other: email }))
      // The code and the present account are kept before the letter is asked for, so they are in
      // place however soon its link is opened.
      if (user) keepJoining({ code, accountId: user.id, name: accountName(user) ?? NAMELESS, email })
      await sendResetLetter(email, '/profile')
      return true
    },
    {
      done: ['Письмо отправлено', 'Задайте новый пароль, и аккаунты можно будет объединить'],
      failed: 'Ошибка отправки письма',
    },
  )
  // Worked out on each render, so editing the address takes the offer back at once, and typing the
  // refused one again restores it.
  const isTaken = Boolean(taken) && form.values.email === taken

  if (sentTo)
    return (
      <Stack align="start" gap="sm">
        <Text role="status" style={{ overflowWrap: 'anywhere' }}>
          Откройте ссылку из письма, которое ушло на {sentTo}.{' '}
          {isChange
            ? 'Прежняя почта тоже получила письмо: подтвердите смену и там.'
            : 'Затем входите с этим email и паролем.'}
        </Text>
        <Button variant="default" onClick={() => setSentTo(undefined)}>
          Указать другой email
        </Button>
      </Stack>
    )
  return (
    <SubmitForm form={form} action={isTaken ? 'Объединить аккаунты' : action}>
      {/* As a user name, a browser would fill in the one that he wants to change. */}
      <TextInput
        label="Email"
        type="email"
        autoComplete={isChange ? 'email' : 'username'}
        autoFocus={isFirst}
        data-autofocus={isFirst || undefined}
        {...form.field('email')}
      />
      {isTaken && (
        <Text role="status">
          Этот email открывает другой аккаунт. Он ваш? Введите пароль от него, и останется один, со всем, что
          есть в обоих. Разделить их будет нельзя.
        </Text>
      )}
      {!isChange && (
        <PasswordInput
          label={isTaken ? 'Пароль того аккаунта' : 'Пароль'}
          autoComplete={isTaken ? 'current-password' : 'new-password'}
          {...form.field('password')}
        />
      )}
      {isTaken && (
        <Button variant="subtle" color="gray" loading={isSending} onClick={sendLetter}>
          Забыли пароль?
        </Button>
      )}
    </SubmitForm>
  )
}
