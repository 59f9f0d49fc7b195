import { type UseFormReturnType, useForm } from '@mantine/form'
import type { NewAccount } from '../email-accounts.ts'

export type AccountForm = UseFormReturnType<NewAccount & Record<string, unknown>>

export const EMPTY_ACCOUNT = { email: '', password: '', nickname: '', hasConsented: false }

/** What the e-mail forms share, so that going from one to the other loses nothing. */
export const useAccountForm = (): AccountForm => useForm({ initialValues: EMPTY_ACCOUNT })
