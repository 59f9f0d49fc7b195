import type { PostgrestClient } from '@supabase/postgrest-js'
import { choose } from '@/ui/dialogs/confirm.tsx'
import type { Database } from '../backend/database.types.ts'
import { unwrap } from '../writing/write.ts'
import { forgetJoining } from './begun-joining.ts'

/**
 * Families share numbers and addresses. So where two names are those of two people, both are said before one takes for good all
 * that the other has. Undefined when he closes the question.
 */
export const areOnePerson = (one: string, other: string) =>
  choose({
    title: `«${one}» и «${other}» — один человек?`,
    text: 'Тогда всё, что есть у обоих, станет общим, и разделить это вы не сможете. Если у двух людей только общий номер или почта, пусть каждый останется собой.',
    action: 'Это один человек',
    refusal: 'Это разные люди',
    danger: true,
  })

/** Joins the account that gave the code to the caller's, unless they turn out to be two people's. */
export async function joinByCode(caller: Pick<PostgrestClient<Database>, 'rpc'>, p_code: string) {
  const names = await unwrap(caller.rpc('name_joined', { p_code }))
  if (names && !(await areOnePerson(names[0] ?? '', names[1] ?? ''))) return false
  await unwrap(caller.rpc('join_accounts', { p_code }))
  forgetJoining()
  return true
}
