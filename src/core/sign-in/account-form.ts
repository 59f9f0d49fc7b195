import { type UseFormReturnType, useForm } from '@mantine/form'
import type { NewAccount } from './email-accounts.ts'

export type AccountForm = UseFormReturnType<NewAccount>

/** What the e-mail forms share, so that going from one to the other loses nothing. */
export const useAccountForm = (): AccountForm =>
  useForm({ initialValues: { email: '', password: '', nickname: '', hasConsented: false } })
