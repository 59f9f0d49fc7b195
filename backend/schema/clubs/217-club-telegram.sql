-- A club's bot, and what it posts in the club's channel.

-- What the staff may know of their club's bot: never the token.
create or replace view public.club_telegram with (security_barrier) as
  select clan_id, telegram_channel_id, telegram_bot_token is not null as token_stored,
    right(telegram_bot_token, 4) as token_last_four
  from public.clan_secrets
  where (select app.is_admin()) or clan_id in (select app.my_staff_clubs());
revoke all on public.club_telegram from anon, authenticated;
grant select on public.club_telegram to authenticated, service_role;

-- Without a token the stored one stays. Whoever knows it can sign in as any player who came through the bot, so it is the
-- head's and his administrators' to store, and another bot the head's.
create or replace function public.save_club_telegram(
  p_clan_id uuid, p_telegram_channel_id text default null, p_telegram_bot_token text default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  -- The number before the colon stays when a bot gets a new token.
  earlier constant text := (
    select split_part(telegram_bot_token, ':', 1) from public.clan_secrets where clan_id = p_clan_id);
  later constant text := split_part(nullif(p_telegram_bot_token, ''), ':', 1);
begin
  perform app.need_staff(p_clan_id, 'Недостаточно прав для настройки бота клуба');
  if p_telegram_bot_token <> '' and not app.is_club_manager(p_clan_id) then
    perform app.refuse('Токен бота меняют владелец и администраторы клуба');
  elsif later !~ '^[0-9]+$' then
    raise exception 'Это не токен бота';
  elsif earlier <> later then
    -- The head himself may have come by the bot.
    if not app.is_club_owner(p_clan_id) then
      perform app.refuse('Другого бота подключает владелец клуба: бот открывает аккаунты игроков');
    end if;
    perform app.follow_bot(p_clan_id, earlier, later);
    -- Another bot has no button for the mini app yet.
    update public.clans set mini_app_enabled = false where id = p_clan_id;
  end if;
  insert into public.clan_secrets as stored (clan_id, telegram_channel_id, telegram_bot_token)
    values (p_clan_id, nullif(p_telegram_channel_id, ''), nullif(p_telegram_bot_token, ''))
    on conflict (clan_id) do update set
      telegram_channel_id = excluded.telegram_channel_id,
      telegram_bot_token = coalesce(excluded.telegram_bot_token, stored.telegram_bot_token);
end $$;

call app.offer_to('authenticated', 'public.save_club_telegram(uuid, text, text)');

-- The bots of which Telegram has said whose they are, by a hash of their tokens: while it is disturbed, nobody can ask again.
create table if not exists public.known_bots (
  token_hash text primary key,
  id bigint not null,
  username text not null
);
call app.reset_access('known_bots');

-- Posts that Telegram didn't take, with the reason. They stay until they are sent, or for a week.
create table if not exists public.club_failed_posts (
  tournament_id uuid not null references public.tournaments on delete cascade,
  kind text not null check (kind in ('registrations', 'results')),
  clan_id uuid not null references public.clans on delete cascade,
  reason text not null,
  failed_at timestamptz not null default now(),
  primary key (tournament_id, kind)
);
-- The messages of a long one that are in the channel already, and when it is sent again by itself: only what surely isn't there.
alter table public.club_failed_posts add column if not exists posted text[] not null default '{}';
alter table public.club_failed_posts add column if not exists again_at timestamptz;
create index if not exists club_failed_posts_again_at_idx on public.club_failed_posts (again_at);
create index if not exists club_failed_posts_clan_id_idx on public.club_failed_posts (clan_id);
call app.reset_access('club_failed_posts');
grant select on public.club_failed_posts to authenticated;
create policy "staff send it again" on public.club_failed_posts for select to authenticated
  using ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()));

-- Tournaments whose start has been announced, so that a restart of the server doesn't announce them again.
create table if not exists app.posted_starts (
  tournament_id uuid primary key references public.tournaments on delete cascade
);

drop function if exists public.take_started_tournaments();

-- Posts that Telegram was too busy for, or away. Each is the caller's for some minutes.
create or replace function public.take_failed_posts() returns setof public.club_failed_posts
language sql volatile security definer set search_path = '' as $$
  update public.club_failed_posts set again_at = now() + interval '5 minutes'
    where ctid = any (array(
      select ctid from public.club_failed_posts where again_at < now() order by again_at limit 500 for update skip locked))
    returning *
$$;

call app.offer_to('service_role', 'public.take_failed_posts()');
