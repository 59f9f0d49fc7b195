-- Where each account is signed in, and the links it was sent. Only the server reads this, and what
-- is stored are hashes: a copy of the database signs nobody in.

create table if not exists auth.sessions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  -- Opened by the letter to somebody who forgot his password: so the address is his.
  is_recovery boolean not null default false,
  created_at timestamptz not null default now()
);
alter table auth.sessions add column if not exists is_recovery boolean not null default false;
-- The host whose pages keep it.
alter table auth.sessions add column if not exists host text;
create index if not exists sessions_user_id on auth.sessions (user_id);

-- The server refuses the access tokens that are still about.
create or replace function auth.tell_ended_session() returns trigger
language plpgsql as $$
begin
  perform pg_notify('ended_sessions', old.id::text);
  return null;
end $$;
create or replace trigger tell_ended after delete on auth.sessions
  for each row execute function auth.tell_ended_session();

-- A session has a chain of these: each use leads to the next. `used_at` tells a second use.
create table if not exists auth.refresh_tokens (
  token_hash text primary key,
  session_id uuid not null references auth.sessions on delete cascade,
  created_at timestamptz not null default now(),
  used_at timestamptz
);
create index if not exists refresh_tokens_session_id on auth.refresh_tokens (session_id);

create table if not exists auth.proofs (
  token_hash text primary key,
  user_id uuid not null references auth.users on delete cascade,
  purpose text not null,
  new_email text,
  expires_at timestamptz not null
);
create index if not exists proofs_user_id on auth.proofs (user_id);
-- The page to which its link leads. Whoever opens one a second time still comes there.
alter table auth.proofs add column if not exists target text;
alter table auth.proofs add column if not exists is_used boolean not null default false;

-- Addresses that are to take the place of others: the holders of both agree by letters. Where nobody can be asked at the old
-- one, he counts as having agreed.
create table if not exists auth.email_changes (
  user_id uuid primary key references auth.users on delete cascade,
  new_email text not null,
  new_agreed boolean not null default false,
  old_agreed boolean not null,
  -- What the holder of the new address wants to sign in with.
  password_hash text,
  asked_at timestamptz not null default now()
);
