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

export const CLUB_MANAGERS = ['owner', 'admin']
const CLUB_STAFF = [...CLUB_MANAGERS, 'vovivudu']

/** What somebody is in a club; empty for strangers, and for a club that doesn't exist. */
export async function clubRoleOf({ client, accountId }: Caller, club: string): Promise<string> {
  const { data } = await client.rpc('get_club_role', { p_user_id: accountId ?? '', p_clan_id: club })
  return data ?? ''
}

/** Whether this installation itself asks, as its scheduler does. */
export const isOwnCall = async (request: Request) => (await callerOf(request))?.accountId === null

async function isAdministrator({ client, accountId }: Caller): Promise<boolean> {
  if (!accountId) return true
  const { data } = await client.from('user_roles').select('role').eq('user_id', accountId).eq('role', 'admin')
  return Boolean(data?.length)
}

/** Whether somebody serves in a club, or looks after the platform and so after every club. */
export const isClubStaff = async (caller: Caller, club: string) =>
  CLUB_STAFF.includes(await clubRoleOf(caller, club)) || isAdministrator(caller)

/** The caller when he looks after the platform; otherwise the answer that refuses him. */
export async function needAdministrator(request: Request): Promise<Caller | Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите как администратор платформы')
  return (await isAdministrator(caller))
    ? caller
    : refuse(403, 'Это доступно только администраторам платформы')
}
