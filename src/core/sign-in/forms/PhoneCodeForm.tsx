import { Button, Group, TextInput } from '@mantine/core'
import { useRef } from 'react'
import { useLasting, useLeaving } from '@/ui/dialogs/left.ts'
import { SubmitForm } from '../../forms/SubmitForm.tsx'
import { useSubmitForm } from '../../forms/use-submit-form.ts'
import { useWrite } from '../../writing/use-write.ts'
import { followTyping, readRuPhone } from '../phone-number.ts'
import { type PhoneCode, type SentCode, sendPhoneCode } from '../phone-sign-in.ts'
import { useCoolDown } from '../use-cool-down.ts'
import classes from './PhoneAuthForm.module.css'

export const NO_ANSWER = 'Ошибка соединения с сервером'
const CODE_LENGTH = 6

/** Stable, so that it runs once: the next step of a way has the focus, and the phone offers the code of the SMS by itself. */
export const takeFocus = (step: HTMLElement | null) => step?.focus()

/** To whom a code is on its way: while he reads his SMS a small phone forgets the page, and loads it anew afterwards. */
const AWAITED = 'awaited code'
type Awaited = SentCode & { step: 'phone' | 'otp' }

/** For what comes after a good code: that one isn't left on the device, so a page that is loaded anew there asks for it once more. */
export const useAskedAgain = (proven: PhoneCode | undefined) =>
  useLeaving(proven && AWAITED, () => ({ value: { phone: proven?.phone, step: 'otp' } }))

interface PhoneCodeFormProps {
  onCode: (typed: PhoneCode) => Promise<unknown>
  /** Whoever has opened it wants to type at once. */
  isFirst?: boolean
}

/** Asks for a number and for the code that is sent to it. `onCode` refuses a wrong one. */
export function PhoneCodeForm({ onCode, isFirst }: PhoneCodeFormProps) {
  const [{ phone, is_late, step }, setSent] = useLasting<Awaited>(AWAITED, { phone: '', step: 'phone' })
  const setStep = (step: Awaited['step']) => setSent((sent) => ({ ...sent, step }))
  const [secondsToWait, startCoolDown] = useCoolDown(60)
  const field = useRef<HTMLInputElement>(null)

  const number = useSubmitForm({
    stored: { shown: readRuPhone('').shown },
    isFleeting: true,
    async submit(_, { shown }) {
      const { phone: typed = '' } = readRuPhone(shown)
      // Whoever only went back to look at his number still has a good code, and gets no other so soon.
      if (typed !== phone || secondsToWait === 0) {
        setSent({ ...(await sendPhoneCode(typed)), step: 'otp' })
        startCoolDown()
      } else setStep('otp')
    },
    failed: NO_ANSWER,
  })
  const proof = useSubmitForm({
    stored: { code: '' },
    isFleeting: true,
    submit: (_, { code }) => onCode({ phone, code }),
    failed: NO_ANSWER,
  })
  const [sendAgain, isSending] = useWrite(
    async () => {
      // What was typed of the one before is no answer to the new one.
      proof.set({ code: '' })
      field.current?.focus()
      const again = await sendPhoneCode(phone)
      setSent({ ...again, step: 'otp' })
      startCoolDown()
      return again.is_late ? undefined : 'Новый код отправлен'
    },
    { done: (told) => told, failed: 'Ошибка отправки SMS' },
  )
  const { code } = proof.values

  if (step === 'phone') {
    const { shown } = number.values
    const typed = readRuPhone(shown)
    return (
      <SubmitForm
        key={step}
        form={number}
        action="Получить код"
        busyAction="Отправка..."
        isBlocked={!typed.phone}
      >
        <TextInput
          label="Номер телефона"
          description="Код подтверждения придёт по SMS"
          type="tel"
          autoComplete="tel"
          placeholder="+7 (999) 123-45-67"
          autoFocus={isFirst}
          data-autofocus={isFirst || undefined}
          value={shown}
          error={typed.refusal}
          onChange={({ currentTarget: { value, selectionEnd }, nativeEvent }) => {
            // A keyboard that still composes the digits would write them again behind changed ones.
            const { isComposing } = nativeEvent as InputEvent
            number.set({ shown: isComposing ? value : followTyping(value, selectionEnd ?? value.length) })
          }}
          onBlur={() => typed.phone && number.set({ shown: typed.shown })}
        />
      </SubmitForm>
    )
  }
  return (
    <>
      <SubmitForm
        key={step}
        form={proof}
        action="Подтвердить"
        busyAction="Проверка..."
        isBlocked={code.length !== CODE_LENGTH}
      >
        <TextInput
          ref={field}
          autoFocus
          label="Код из SMS"
          description={
            is_late
              ? `SMS на +${phone} задерживается. Если код не придёт, войдите по email или через Telegram`
              : `Код отправлен на +${phone}`
          }
          inputMode="numeric"
          autoComplete="one-time-code"
          placeholder="000000"
          value={code}
          onChange={(event) =>
            proof.set({ code: event.currentTarget.value.replace(/\D/g, '').slice(0, CODE_LENGTH) })
          }
        />
      </SubmitForm>
      <Group justify="space-between" gap={0}>
        <Button
          variant="transparent"
          px={0}
          onClick={() => {
            proof.set({ code: '' })
            setStep('phone')
          }}
        >
          Изменить номер
        </Button>
        <Button
          className={classes.again}
          variant="transparent"
          px={0}
          disabled={secondsToWait > 0 || isSending}
          onClick={sendAgain}
        >
          {secondsToWait > 0 ? `Повторить через ${secondsToWait}с` : 'Отправить ещё раз'}
        </Button>
      </Group>
    </>
  )
}
