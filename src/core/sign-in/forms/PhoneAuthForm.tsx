import { Button, Group, PasswordInput, TextInput } from '@mantine/core'
import { CircleCheck } from 'lucide-react'
import { useState } from 'react'
import { SubmitForm } from '../../forms/SubmitForm.tsx'
import { useSubmitForm } from '../../forms/use-submit-form.ts'
import { useWrite } from '../../writing/use-write.ts'
import { followTyping, readRuPhone } from '../phone-number.ts'
import { type SentCode, sendPhoneCode, signInByPhone } from '../phone-sign-in.ts'
import { useCoolDown } from '../use-cool-down.ts'
import classes from './PhoneAuthForm.module.css'
import { PrivacyConsentCheckbox } from './PrivacyConsentCheckbox.tsx'

const NO_ANSWER = 'Ошибка соединения с сервером'
const CODE_LENGTH = 6

/** Stable, so that it runs once: the phone then offers the code of the SMS by itself. */
const focus = (field: HTMLInputElement | null) => field?.focus()

/** Signs in with a code sent to the phone; a new number chooses a password as well. */
export function PhoneAuthForm() {
  const [step, setStep] = useState<'phone' | 'otp' | 'password'>('phone')
  const [{ phone, is_late }, setSent] = useState<SentCode>({ phone: '' })
  const [secondsToWait, startCoolDown] = useCoolDown(60)

  const number = useSubmitForm({
    stored: { shown: readRuPhone('').shown },
    isFleeting: true,
    async submit(_, { shown }) {
      const { phone: typed = '' } = readRuPhone(shown)
      // Whoever only went back to look at his number still has a good code, and gets no other so soon.
      if (typed !== phone || secondsToWait === 0) {
        setSent(await sendPhoneCode(typed))
        startCoolDown()
      }
      setStep('otp')
    },
    failed: NO_ANSWER,
  })
  const proof = useSubmitForm({
    stored: { code: '' },
    isFleeting: true,
    async submit(_, { code }) {
      if (!(await signInByPhone({ phone, code }))) setStep('password')
    },
    failed: NO_ANSWER,
  })
  const [sendAgain, isSending] = useWrite(
    async () => {
      const sent = await sendPhoneCode(phone)
      setSent(sent)
      startCoolDown()
      return sent.is_late ? undefined : 'Новый код отправлен'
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
  if (step === 'password') return <PhoneAccountForm phone={phone} code={code} />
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
          ref={focus}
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

function PhoneAccountForm({ phone, code }: { phone: string; code: string }) {
  const form = useSubmitForm({
    stored: { name: '', password: '', hasConsented: false },
    isFleeting: true,
    submit: (_, { name, password }) =>
      signInByPhone({ phone, code, password, name: name.trim() || undefined }),
    failed: NO_ANSWER,
  })
  const { hasConsented, password } = form.values
  return (
    <SubmitForm
      form={form}
      action="Создать аккаунт"
      busyAction="Создание..."
      isBlocked={!hasConsented || password.length < 6}
    >
      <p className={classes.confirmed}>
        <CircleCheck aria-hidden />
        <strong>Номер подтверждён!</strong> Создайте аккаунт для входа
      </p>
      {/* Tells a password manager whose password this is. */}
      <input type="text" autoComplete="username" value={`+${phone}`} readOnly hidden />
      <TextInput
        label="Никнейм"
        description="Без него клубы увидят вас как «Игрок»"
        placeholder="Ваш никнейм"
        autoComplete="nickname"
        {...form.field('name')}
      />
      <PasswordInput
        label="Пароль"
        placeholder="Минимум 6 символов"
        autoComplete="new-password"
        {...form.field('password')}
      />
      <PrivacyConsentCheckbox
        checked={hasConsented}
        onCheckedChange={(hasConsented) => form.set({ hasConsented })}
      />
    </SubmitForm>
  )
}
