import { type Caller, callerOf } from './client.ts'
import { refuse } from './reply.ts'

/**
 * The caller when he may run this tournament, or any tournament at all when none is named;
 * otherwise the answer that refuses him.
 */
export async function needDirector(request: Request, tournamentId = ''): Promise<Caller | Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы управлять турниром')
  const right = tournamentId
    ? await caller.client.rpc('runs_tournament', { p_tournament_id: tournamentId })
    : await caller.client.rpc('is_director')
  return right.data ? caller : refuse(403, 'Недостаточно прав для управления турниром')
}

/** Whether this installation itself asks, as its scheduler does. */
export const isOwnCall = async (request: Request) => (await callerOf(request))?.accountId === null

/** The caller when he looks after the platform; otherwise the answer that refuses him. */
export async function needAdministrator(request: Request): Promise<Caller | Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите как администратор платформы')
  if (!caller.accountId) return caller
  const roles = caller.client.from('user_roles').select('role').eq('user_id', caller.accountId)
  const { data } = await roles.eq('role', 'admin').limit(1)
  return data?.length ? caller : refuse(403, 'Это доступно только администраторам платформы')
}
