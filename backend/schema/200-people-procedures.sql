-- What accounts, players and clubs ask of the backend beyond plain reads and writes.

create or replace function public.get_user_profile(
  user_uuid uuid,
  out user_id uuid, out user_role text, out email text, out full_name text, out avatar_url text
) returns setof record
language sql stable security definer set search_path = '' as $$
  select profile.user_id, coalesce(role, 'user'), email, full_name, avatar_url
  from public.profiles as profile left join public.user_roles using (user_id)
  where profile.user_id = user_uuid and (user_uuid = auth.uid() or app.is_admin())
$$;

-- Gives the caller his player, and never a second one: a new player, or with `player_id` the one he has. A club may
-- have entered him before: that player is his once he has proved that the contacts are. The service creates players for
-- the accounts that it signs in.
create or replace function public.create_player_safe(
  p_name text,
  p_email text default null,
  p_telegram text default null,
  p_avatar_url text default null,
  p_user_id uuid default null,
  out success boolean, out player jsonb, out player_id uuid, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  account uuid := case when app.is_service() then p_user_id else auth.uid() end;
  found public.players;
begin
  success := false;
  if account is null and not app.is_service() then
    error := 'Войдите, чтобы создать игрока';
    return;
  elsif p_user_id <> account then
    error := 'Нельзя создать игрока для другого пользователя';
    return;
  end if;

  found := app.recognise(account);
  if found.id is not null then
    player_id := found.id;
  elsif btrim(coalesce(p_name, '')) = '' then
    error := 'Введите имя';
    return;
  else
    insert into public.players (name, email, telegram, avatar_url, user_id) values (
        btrim(p_name), case when account is null then p_email else (
          select email from auth.users where id = account and email not like '%.invalid') end,
        nullif(case when app.is_service() then p_telegram else app.proven_contacts(account) ->> 'telegram' end, ''),
        p_avatar_url, account)
      on conflict do nothing
      returning * into found;
    if account is not null then
      -- Another tab may have been faster.
      player_id := case when found.id is null then (select id from public.players where auth_id = account) end;
      found := app.recognise(account);
    end if;
  end if;
  success := found.id is not null;
  player := to_jsonb(found) - 'created_by';
  error := case when not success then 'Этот Telegram уже привязан к другому аккаунту' end;
end $$;

create or replace function public.update_player_safe(
  p_player_id uuid,
  p_name text default null,
  p_avatar_url text default null,
  out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
begin
  success := false;
  if not (app.owns_player(p_player_id) or app.is_admin()) then
    error := 'Это не ваш игрок';
    return;
  end if;
  -- A name that was empty before may stay so: it comes along when only the picture changes.
  update public.players
    set name = coalesce(btrim(p_name), name), avatar_url = coalesce(p_avatar_url, avatar_url)
    where id = p_player_id and (p_name is null or btrim(p_name) <> '' or name = btrim(p_name));
  success := found;
  error := case when not success then 'Имя не может быть пустым' end;
end $$;

create or replace function public.update_player_rating_safe(
  p_player_id uuid,
  p_new_rating integer,
  p_reason text default null,
  out success boolean, out error text, out player_name text, out change integer
)
language plpgsql security definer set search_path = '' as $$
begin
  success := false;
  if not app.is_admin() then
    error := 'Рейтинг меняет только администратор';
    return;
  elsif p_new_rating is null or p_new_rating < 0 then
    error := 'Рейтинг не может быть отрицательным';
    return;
  end if;
  select name, p_new_rating - elo_rating into player_name, change
    from public.players where id = p_player_id for update;
  success := found;
  if success then
    perform app.set_rating(p_player_id, p_new_rating);
    perform app.note_correction(p_player_id, null, p_new_rating - change, p_new_rating, p_reason);
  end if;
  error := case when not success then 'Игрок не найден' end;
end $$;

create or replace function public.assign_player_rank_safe(
  p_player_id uuid,
  p_rank text default null,
  out success boolean, out error text, out player_name text
)
language plpgsql security definer set search_path = '' as $$
begin
  success := false;
  if not app.is_admin() then
    error := 'Статус назначает только администратор';
    return;
  end if;
  update public.players set manual_rank = nullif(p_rank, '') where id = p_player_id
    returning name into player_name;
  success := found;
  error := case when not success then 'Игрок не найден' end;
end $$;

create or replace function public.get_players_public()
returns table (
  id uuid, name text, avatar_url text,
  elo_rating integer, games_played integer, wins integer, manual_rank text
)
language sql stable as $$
  select id, name, avatar_url, elo_rating, games_played, wins, manual_rank
  from public.players where bot_kind is null
$$;

-- Who opens a club's page, or is entered by its staff, is a member from then on. The club reaches him once he has joined.
-- A guest has only looked: he sees what visitors see.
create or replace function public.ensure_club_membership(
  p_player_id uuid, p_clan_id uuid, p_role text default 'member'
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not (app.owns_player(p_player_id) or app.is_club_staff(p_clan_id)) then
    perform app.refuse('Нельзя записать в клуб другого игрока');
  elsif p_role is distinct from 'member' then
    perform app.refuse('Роль в клубе назначает его владелец');
  end if;
  if not app.is_guest() then
    insert into public.clan_members (player_id, clan_id) values (p_player_id, p_clan_id) on conflict do nothing;
  end if;
end $$;

create or replace function public.get_club_role(p_user_id uuid, p_clan_id uuid) returns text
language sql stable security definer set search_path = '' as $$
  select case when p_user_id = auth.uid() or app.is_admin() then app.club_role_of(p_user_id, p_clan_id) end
$$;

-- The club that the account's screens open: the wanted one, if it runs that, else one it owns, else serves, else the
-- first it joined itself.
create or replace function public.get_user_clan_id(p_user_id uuid, p_wanted uuid default null) returns uuid
language sql stable security definer set search_path = '' as $$
  with own as (select id from public.players where p_user_id in (user_id, auth_id)),
  clubs as (
    select id as club from public.clans where owner_id = p_user_id or don_player_id in (select id from own)
    union
    select clan_id from public.club_staff
      where is_active and accepted_at is not null and player_id in (select id from own)
    union
    select clan_id from public.clan_members where shares_contacts and player_id in (select id from own)
  )
  select club from clubs join public.clans on clans.id = club
  cross join lateral app.club_role_of(p_user_id, club) as role
  where p_user_id = auth.uid() or app.is_admin()
  order by (club = p_wanted and role <> 'member') is true desc,
    array_position(array['owner', 'admin', 'vovivudu', 'member'], role), created_at
  limit 1
$$;

-- Contacts of those whom the caller reaches; of others, what his clubs typed in themselves. The barrier keeps
-- conditions of the asker away from rows that are not his: an error that one raises would tell him about them.
-- (Two queries joined by `union all` would let them through.)
create or replace view public.player_contacts with (security_barrier) as
  select player.id,
    case when is_reached then player.email else typed.email end as email,
    case when is_reached then player.phone else typed.phone end as phone,
    case when is_reached then player.telegram else typed.telegram end as telegram,
    case when is_reached then player.telegram_username else typed.telegram_username end as telegram_username
  from (
    select *, (select app.is_admin()) or id in (select app.my_players())
      or id in (select app.my_club_players()) as is_reached
    from public.players
  ) as player
  left join (
    select distinct on (player_id) * from public.club_contacts where clan_id in (select app.my_staff_clubs())
  ) as typed on typed.player_id = player.id
  where is_reached or typed.player_id is not null;
revoke all on public.player_contacts from anon, authenticated;
grant select on public.player_contacts to authenticated, service_role;

-- What the staff may know of their club's bot: never the token.
create or replace view public.club_telegram with (security_barrier) as
  select clan_id, telegram_channel_id, telegram_bot_token is not null as token_stored,
    right(telegram_bot_token, 4) as token_last_four
  from public.clan_secrets
  where (select app.is_admin()) or clan_id in (select app.my_staff_clubs());
revoke all on public.club_telegram from anon, authenticated;
grant select on public.club_telegram to authenticated, service_role;

-- Without a token the stored one stays. Whoever knows it can sign in as any player who came through the bot,
-- so it is the head's and his administrators' to store.
create or replace function public.save_club_telegram(
  p_clan_id uuid, p_telegram_channel_id text default null, p_telegram_bot_token text default null
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not app.is_club_staff(p_clan_id) then
    perform app.refuse('Недостаточно прав для настройки бота клуба');
  elsif p_telegram_bot_token <> '' and not app.is_club_manager(p_clan_id) then
    perform app.refuse('Токен бота меняют владелец и администраторы клуба');
  end if;
  -- Another bot has no button for the mini app yet. The number before the colon stays when a bot gets a new token.
  update public.clans set mini_app_enabled = false
    from public.clan_secrets as stored
    where clans.id = p_clan_id and stored.clan_id = p_clan_id and p_telegram_bot_token <> ''
      and split_part(p_telegram_bot_token, ':', 1) <> split_part(stored.telegram_bot_token, ':', 1);
  insert into public.clan_secrets as stored (clan_id, telegram_channel_id, telegram_bot_token)
    values (p_clan_id, nullif(p_telegram_channel_id, ''), nullif(p_telegram_bot_token, ''))
    on conflict (clan_id) do update set
      telegram_channel_id = excluded.telegram_channel_id,
      telegram_bot_token = coalesce(excluded.telegram_bot_token, stored.telegram_bot_token);
end $$;

call app.offer_to('anon',
  'public.get_players_public()',
  'public.create_player_safe(text, text, text, text, uuid)');
call app.offer_to('authenticated',
  'public.get_user_profile(uuid)',
  'public.update_player_safe(uuid, text, text)',
  'public.update_player_rating_safe(uuid, integer, text)',
  'public.assign_player_rank_safe(uuid, text)',
  'public.ensure_club_membership(uuid, uuid, text)',
  'public.get_club_role(uuid, uuid)',
  'public.get_user_clan_id(uuid, uuid)',
  'public.save_club_telegram(uuid, text, text)');
