import { type UseFormReturnType, useForm } from '@mantine/form'
import { useEffect } from 'react'
import { checkEmail, checkNewPassword, demand } from './checks.ts'

export const EMPTY_ACCOUNT = { email: '', password: '', nickname: '', hasConsented: false }

export type AccountForm = UseFormReturnType<typeof EMPTY_ACCOUNT>

const CHECKS = {
  login: { email: checkEmail, password: demand('Введите пароль') },
  register: { nickname: demand('Введите ваше имя'), email: checkEmail, password: checkNewPassword },
  forgot: { email: checkEmail },
  phone: {},
}

/** What the e-mail forms share, so that going from one to the other loses nothing. `way` is the open one. */
export function useAccountForm(way: keyof typeof CHECKS): AccountForm {
  const form: AccountForm = useForm({ initialValues: EMPTY_ACCOUNT, validate: CHECKS[way] })
  // biome-ignore lint/correctness/useExhaustiveDependencies: what one form has refused says nothing about the next
  useEffect(() => form.clearErrors(), [way])
  return form
}
