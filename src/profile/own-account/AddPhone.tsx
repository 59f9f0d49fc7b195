import { Button, Stack, Text } from '@mantine/core'
import { useState } from 'react'
import { openAccount } from '@/core/backend/account.ts'
import { makeUpEmail } from '@/core/made-up-email.ts'
import { PhoneCodeForm, takeFocus, useAskedAgain } from '@/core/sign-in/forms/PhoneCodeForm.tsx'
import { joinAccount } from '@/core/sign-in/join-accounts.ts'
import { keepNumber, openByPhone, type PhoneCode, proveNumber } from '@/core/sign-in/phone-sign-in.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { toast } from '@/ui/feedback/toast.ts'

/** A number that opens another account, so far. */
interface Taken extends PhoneCode {
  proof: string
  /** It may leave that one: it hasn't opened it for long, or came to it from his own. */
  isFree: boolean
}

interface AddPhoneProps {
  /** What he has already, as he reads them: they stay until he removes them. */
  numbers: (string | null)[]
  onDone: () => void
}

/** Another number opens the account from now on. Where it opens another one already, he says whose that is. */
export default function AddPhone({ numbers, onDone }: AddPhoneProps) {
  const [taken, setTaken] = useState<Taken>()
  useAskedAgain(taken)
  const finish = async (title: string, text?: string) => {
    // The session still says by which number he came.
    await (await openAccount()).refreshSession()
    toast.success(title, text)
    onDone()
    return true
  }
  const finishAdding = ({ phone }: PhoneCode) =>
    finish(
      'Номер открывает ваш аккаунт',
      numbers.some((number) => number !== `+${phone}`) ? 'Прежний тоже, пока вы его не уберёте' : undefined,
    )
  const [take, isTaking] = useWrite(
    async (chosen: Taken) => {
      await keepNumber(chosen.proof, true)
      return finishAdding(chosen)
    },
    { failed: 'Не удалось сохранить номер', reloads: [[]] },
  )
  const [join, isJoining] = useWrite(
    async ({ phone, code }: Taken) => {
      const address = makeUpEmail({ way: 'phone', number: phone })
      if (!(await joinAccount(address, () => openByPhone({ phone, code })))) return false
      return finish('Теперь это один аккаунт', 'На других устройствах войдите ещё раз')
    },
    { failed: 'Не удалось объединить аккаунты', reloads: [[]] },
  )

  if (!taken)
    return (
      <PhoneCodeForm
        isFirst
        onCode={async (typed) => {
          const proof = await proveNumber(typed)
          const outcome = await keepNumber(proof)
          if (outcome) setTaken({ ...typed, proof, isFree: outcome === 'free' })
          else await finishAdding(typed)
        }}
      />
    )
  const isBusy = isTaking || isJoining
  return (
    <Stack gap="md">
      <div ref={takeFocus} tabIndex={-1}>
        <Text fw={700}>Этот номер открывает другой аккаунт</Text>
        <Text c="dimmed">
          Если тот аккаунт ваш, останется один, со всем, что есть в обоих, и разделить их будет нельзя.
          {taken.isFree && ' Если чужой, этот номер его больше не откроет.'}
        </Text>
      </div>
      <Button loading={isJoining} disabled={isBusy} onClick={() => join(taken)}>
        Объединить аккаунты
      </Button>
      {taken.isFree && (
        <Button variant="default" loading={isTaking} disabled={isBusy} onClick={() => take(taken)}>
          Тот аккаунт чужой
        </Button>
      )}
      <Button variant="subtle" color="gray" disabled={isBusy} onClick={() => setTaken(undefined)}>
        Указать другой номер
      </Button>
    </Stack>
  )
}
