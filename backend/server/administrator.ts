import type { Run } from './database/database.ts'

/**
 * Gives an account the rights to the whole platform. No screen does so, only whoever runs the server. Anybody can
 * sign up with any address, so it counts only once its letter has come back.
 */
export async function makeAdministrator(run: Run, email: string): Promise<boolean> {
  const { affected } = await run(
    `insert into public.user_roles (user_id, role) select id, 'admin' from auth.users
     where lower(email) = lower($1) and email_confirmed_at is not null
     on conflict (user_id) do update set role = excluded.role`,
    [email],
  )
  return affected > 0
}
