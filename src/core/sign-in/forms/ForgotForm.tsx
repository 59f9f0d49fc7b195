/*
 * Asks for an address, has a reset letter sent there and then shows a notice naming it in place of
 * the form. The values live in `shared`, which the parent hands in just as it does for LoginForm
 * and RegisterForm.
 */
import { TextInput } from '@mantine/core'
import { MailCheck } from 'lucide-react'
import { useLasting } from '@/ui/dialogs/left.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SubmitForm } from '../../forms/SubmitForm.tsx'
import { useSubmitForm } from '../../forms/use-submit-form.ts'
import { sendResetLetter } from '../email-accounts.ts'
import { type AccountForm, EMPTY_ACCOUNT } from './account-form.ts'
import { ACCOUNT_TEXTS } from './account-texts.ts'

interface ForgotFormProps {
  shared: AccountForm
  /** The page to come back to with the new password. */
  next: string | null
  texts?: typeof ACCOUNT_TEXTS
}

export function ForgotForm({ shared, next, texts = ACCOUNT_TEXTS }: ForgotFormProps) {
  const [sentTo, setSentTo] = useLasting<string | null>('letter', null)
  const form = useSubmitForm({
    form: shared,
    stored: EMPTY_ACCOUNT,
    isFleeting: true,
    // The address is remembered only after sendResetLetter has resolved. A refusal throws before
    // that, so the form stays open with what was typed and can be sent again.
    submit: async (_, { email }) => {
      await sendResetLetter(email, next)
      setSentTo(email)
    },
    failed: texts.failed.forgot,
  })
  if (sentTo) return <EmptyState icon={MailCheck} title={texts.isSent} text={texts.followLink(sentTo)} />
  return (
    <SubmitForm form={form} action="Отправить ссылку" busyAction="Отправка...">
      <TextInput
        label="Email"
        description={texts.forgotten}
        type="email"
        placeholder="player@example.com"
        autoComplete="username"
        {...form.field('email')}
      />
    </SubmitForm>
  )
}
