/*
 * Settles whether an account found under a phone number belongs to the person who has just proven
 * that number. If the account has no other way in, he may simply claim it. If it has, he is sent
 * to those ways, or can ask that the number open it again after a wait. In both cases he can leave
 * it and start a new account. Answers go up through `onAnswer`, and the parent picks the next
 * step.
 */
import { Button, Stack, Text } from '@mantine/core'
import { useState } from 'react'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatDate } from '@/ui/text/format.ts'
import { useWrite } from '../../writing/use-write.ts'
import {
  type NumberDoubt,
  nameWays,
  type PhoneAnswer,
  type PhoneCode,
  signInByPhone,
  waitForNumber,
} from '../phone-sign-in.ts'
import { NO_ANSWER, takeFocus } from './PhoneCodeForm.tsx'

interface WhoseNumberProps {
  typed: PhoneCode
  doubt: NumberDoubt
  onAnswer: (answer: PhoneAnswer | undefined) => void
  /** Opens the sign-in by e-mail. */
  onEmail: () => void
}

/**
 * Somebody has a number whose account it hasn't opened for long. Nothing here tells whose that is: he may have got the number
 * since.
 */
export default function WhoseNumber({ typed, doubt, onAnswer, onEmail }: WhoseNumberProps) {
  const { used_at, ways } = doubt
  // Starts with the date that came with the doubt, if a wait is already running, and is replaced
  // by the one that waitForNumber returns. Once it is set, the date stands in place of the button
  // that asks to wait.
  const [opensAt, setOpensAt] = useState(doubt.opens_at)
  const [enter, isEntering] = useWrite(
    async () => {
      // Reached only by the button shown when `ways` is empty. With another way in, a claim alone
      // isn't offered, and he has to use that way.
      onAnswer(await signInByPhone({ ...typed, is_mine: true }))
      return true
    },
    { failed: NO_ANSWER },
  )
  const [wait, isWaiting] = useWrite(
    async () => {
      setOpensAt(await waitForNumber(typed))
      return true
    },
    { failed: NO_ANSWER },
  )
  const others = nameWays(doubt)
  // One request at a time: while either runs, all the buttons are disabled, so a claim and a wait
  // can't cross.
  const isBusy = isEntering || isWaiting

  // Asks first, since the old account loses the number. It is marked as dangerous when `ways` is
  // empty, because then no other sign-in is left by which he could get back to it.
  const takeNumber = async () => {
    const isSure = await confirm({
      title: 'Создать новый аккаунт?',
      text: ways.length
        ? `Прежний аккаунт этот номер больше не откроет${opensAt ? `, и ${formatDate(opensAt)} тоже` : ''}. Если он ваш, потом войдите в него ${others} и добавьте в профиле этот номер: аккаунты станут одним.`
        : 'Прежний аккаунт этот номер больше не откроет. Если он всё же ваш, вернуть его сможет только администратор платформы.',
      action: 'Создать новый',
      danger: !ways.length,
    })
    // Nothing is sent yet. The parent opens the form for a new account, and the number changes
    // hands only when that is submitted with `is_new`.
    if (isSure) onAnswer({ action: 'is_new' })
  }
  // The request for a wait goes out only after a yes, because it warns whoever signs in by the
  // other ways.
  const askToWait = async () => {
    const isSure = await confirm({
      title: 'Другого входа больше нет?',
      text: `На другом устройстве вы ещё вошли? Добавьте номер там в профиле, и он сразу откроет аккаунт. Если нет, мы предупредим того, кто входит ${others}, и через 14 дней номер откроет аккаунт, если в него никто не зайдёт.`,
      action: 'Предупредить',
    })
    if (isSure) wait()
  }

  // The text and the buttons hang on `ways`: with none, the claim comes first; with an email among
  // them, the sign-in by email does.
  return (
    <Stack gap="md">
      <div ref={takeFocus} tabIndex={-1}>
        <Text fw={700}>С этим номером уже есть аккаунт</Text>
        <Text c="dimmed">
          {ways.length
            ? `Номер не открывал его с ${formatDate(used_at)} и мог достаться вам от другого человека. Если аккаунт ваш, войдите ${others}: потом хватит и номера.`
            : `В последний раз номер открывал его ${formatDate(used_at)}. Тогда это был уже ваш номер?`}
        </Text>
      </div>
      {!ways.length && (
        <Button size="lg" loading={isEntering} disabled={isBusy} onClick={enter}>
          Да, это мой аккаунт
        </Button>
      )}
      {ways.some(({ way }) => way === 'email') && (
        <Button size="lg" disabled={isBusy} onClick={onEmail}>
          Войти по почте
        </Button>
      )}
      <Button variant="default" disabled={isBusy} onClick={takeNumber}>
        {ways.length ? 'Создать новый аккаунт' : 'Это мой новый номер'}
      </Button>
      {ways.length > 0 &&
        (opensAt ? (
          <Text role="status">
            Номер снова откроет аккаунт {formatDate(opensAt)}, если до тех пор в него никто не зайдёт.
          </Text>
        ) : (
          <Button variant="subtle" color="gray" loading={isWaiting} disabled={isBusy} onClick={askToWait}>
            Другого входа у меня нет
          </Button>
        ))}
    </Stack>
  )
}
