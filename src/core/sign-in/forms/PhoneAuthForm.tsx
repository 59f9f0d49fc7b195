/*
 * Leads from a phone number to an account in up to three steps. PhoneCodeForm proves the number,
 * and signInByPhone either needs nothing more or answers with a question. A doubt about the owner
 * goes to WhoseNumber, whose answer replaces the one kept here; the other answers lead to the form
 * for a new account. The proven number and code stay in `typed`, because every later request sends
 * them again.
 */
import { Anchor, Button, PasswordInput, Text, TextInput } from '@mantine/core'
import { CircleCheck } from 'lucide-react'
import { Suspense, useState } from 'react'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { SubmitForm } from '../../forms/SubmitForm.tsx'
import { useSubmitForm } from '../../forms/use-submit-form.ts'
import { useWrite } from '../../writing/use-write.ts'
import { type PhoneAnswer, type PhoneCode, signInByPhone, takeNumberAlong } from '../phone-sign-in.ts'
import classes from './PhoneAuthForm.module.css'
import { NO_ANSWER, PhoneCodeForm, takeFocus, useAskedAgain } from './PhoneCodeForm.tsx'
import { PrivacyConsentCheckbox } from './PrivacyConsentCheckbox.tsx'

/** Few are asked. */
const WhoseNumber = lazyPart(() => import('./WhoseNumber.tsx'))
const LostNumber = lazyPart(() => import('./LostNumber.tsx'))

/** Signs in with a code sent to the phone; a new number chooses a password as well. */
export function PhoneAuthForm({ onEmail }: { onEmail: () => void }) {
  const [typed, setTyped] = useState<PhoneCode>()
  const [answer, setAnswer] = useState<PhoneAnswer>()
  const [isLost, setIsLost] = useState(false)
  // The code counts as proven only once there is an answer to it. Until then this passes
  // undefined, and the code form looks after its own step.
  useAskedAgain(answer && typed)
  // An answer can also be undefined, as the type of `onAnswer` in WhoseNumber allows; there is no
  // further question then, and the code form is what shows.
  if (!typed || !answer)
    return (
      <>
        <PhoneCodeForm
          onCode={async (typed) => {
            // A wrong code makes signInByPhone throw, so neither state is set and PhoneCodeForm
            // stays where it is to show the failure.
            setAnswer(await signInByPhone(typed))
            setTyped(typed)
          }}
        />
        {isLost ? (
          <Suspense fallback={<WaitingState />}>
            <LostNumber />
          </Suspense>
        ) : (
          <Button variant="subtle" color="gray" onClick={() => setIsLost(true)}>
            Прежнего номера больше нет?
          </Button>
        )}
      </>
    )
  if (answer.action === 'whose')
    return (
      <Suspense fallback={<WaitingState />}>
        <WhoseNumber typed={typed} doubt={answer} onAnswer={setAnswer} onEmail={onEmail} />
      </Suspense>
    )
  return <PhoneAccountForm typed={typed} isNew={answer.action === 'is_new'} onEmail={onEmail} />
}

interface PhoneAccountFormProps {
  typed: PhoneCode
  /**
   * True when an account that has this number is to be left behind. The hint about an own account
   * with email is hidden then, and signInByPhone is told so by `is_new`.
   */
  isNew: boolean
  onEmail: () => void
}

/** For a number without an account, or one that somebody else had before. */
function PhoneAccountForm({ typed, isNew, onEmail }: PhoneAccountFormProps) {
  const { phone, code } = typed
  const form = useSubmitForm({
    stored: { name: '', password: '', hasConsented: false },
    isFleeting: true,
    // Sends the same phone and code once more, now with a password. A name of nothing but blanks
    // becomes undefined, so it isn't passed on as an empty nickname.
    submit: (_, { name, password }) =>
      signInByPhone({ phone, code, is_new: isNew, password, name: name.trim() || undefined }),
    failed: NO_ANSWER,
  })
  // The number is taken along before the email form opens. If that fails, `onEmail` isn't called
  // and the person stays here with the message.
  const [goToOwn, isLeaving] = useWrite(() => takeNumberAlong(typed).then(onEmail), { failed: NO_ANSWER })
  // Both are read on each render to block the button: five characters keep it blocked, six with
  // the consent given release it.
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
      {!isNew && (
        <Text c="dimmed">
          Уже есть аккаунт с email?{' '}
          <Anchor component="button" type="button" disabled={isLeaving} onClick={goToOwn}>
            Войдите в него
          </Anchor>
          , и номер тоже будет его открывать. Если забыли пароль, задайте новый.
        </Text>
      )}
      {/* Tells a password manager whose password this is. */}
      <input type="text" autoComplete="username" value={`+${phone}`} readOnly hidden />
      <TextInput
        ref={takeFocus}
        label="Никнейм"
        description="Без него клубы увидят вас как «Игрок»"
        placeholder="Ваш никнейм"
        autoComplete="nickname"
        {...form.field('name')}
      />
      <PasswordInput
        label="Пароль"
        description="Пригодится с email: добавьте его в профиле, чтобы войти и без этого номера"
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
