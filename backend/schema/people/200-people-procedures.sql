-- What accounts and players ask of the backend beyond plain reads and writes.

-- Whoever has entered an online tournament is told of it on every page, and for a day also how it ended. Nobody else's pages
-- have to ask.
create or replace function app.plays_online(account uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (
    select from public.players join public.online_poker_tournament_participants as entry on player_id = players.id
    join public.online_poker_tournaments as tournament on tournament.id = tournament_id
    where account in (user_id, auth_id) and bot_kind is null and entry.status <> 'cancelled'
      and coalesce(finished_at, 'infinity') > now() - interval '1 day'
    union all select from public.players join public.online_cancellations on player_id = players.id
    where account in (user_id, auth_id))
$$;

create or replace function public.get_user_profile(
  user_uuid uuid,
  out user_id uuid, out user_role text, out email text, out full_name text, out avatar_url text, out plays_online boolean
) returns setof record
language sql stable security definer set search_path = '' as $$
  select profile.user_id, coalesce(role, 'user'), email, full_name, avatar_url, app.plays_online(user_uuid)
  from public.profiles as profile left join public.user_roles using (user_id)
  where profile.user_id = user_uuid and (user_uuid = auth.uid() or app.is_admin())
$$;

-- Gives the caller his player: a new one, or the one that he has, whose id is then in `player_id`. The service does this for
-- accounts that it signs in.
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

  select id into player_id from public.players where auth_id = account;
  if player_id is null and btrim(coalesce(p_name, '')) = '' then
    error := 'Введите имя';
    return;
  elsif player_id is null then
    insert into public.players (name, email, telegram, avatar_url, user_id) values (
        btrim(p_name), case when account is null then p_email else (
          select email from auth.users where id = account and not app.is_made_up(email)) end,
        case when account is null then nullif(p_telegram, '') end, p_avatar_url, account)
      on conflict do nothing
      returning * into found;
  end if;
  if account is not null then
    found := app.recognise(account);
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
  -- Forms send the name along when only the picture changes, and an older player's name may be empty.
  update public.players
    set name = coalesce(btrim(p_name), name), avatar_url = coalesce(p_avatar_url, avatar_url)
    where id = p_player_id and (p_name is null or btrim(p_name) <> '' or name = btrim(p_name));
  success := found;
  error := case when not success then 'Имя не может быть пустым' end;
end $$;

-- Who corrects a rating has decided by the one that he saw. An evening that has ended meanwhile would be lost.
create or replace function app.insist_on_rating(seen integer, stored integer) returns void
language plpgsql as $$
begin
  if seen <> stored then
    raise exception 'Рейтинг изменился, пока вы решали: теперь он %. Проверьте новый и сохраните ещё раз', stored
      using errcode = 'PT409';
  end if;
end $$;

-- What pages tell of somebody whom several clubs have noted adds up over his records: the others go back to the beginning.
create or replace function public.update_player_rating_safe(
  p_player_id uuid,
  p_new_rating integer,
  p_reason text default null,
  p_seen integer default null,
  out success boolean, out error text, out player_name text, out change integer
)
language plpgsql security definer set search_path = '' as $$
declare
  records constant uuid[] := array(select app.records_of_person(p_player_id));
begin
  success := false;
  if not app.is_admin() then
    error := 'Рейтинг меняет только администратор';
    return;
  elsif p_new_rating is null or p_new_rating < 0 then
    error := 'Рейтинг не может быть отрицательным';
    return;
  end if;
  perform app.hold_players(records);
  select name, p_new_rating - (select 100 + sum(elo_rating - 100) from public.players where id = any (records))
    into player_name, change from public.players where id = p_player_id;
  success := found;
  perform app.insist_on_rating(p_seen, greatest(0, p_new_rating - change));
  if success then
    perform app.set_rating(id, case when id = p_player_id then p_new_rating else 100 end) from unnest(records) as id;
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
  update public.players set manual_rank = nullif(p_rank, '') where id in (select app.records_of_person(p_player_id));
  success := found;
  player_name := (select name from public.players where id = p_player_id);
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

-- What column grants keep from everybody: contacts and the club on the record, for players whom the caller may contact. Of
-- others, and where there are no contacts, what his clubs have typed in themselves. `security_barrier` keeps the asker's
-- conditions away from other rows, since an error that a condition raises would reveal them. (Two queries joined by
-- `union all` would let conditions through.)
create or replace view public.player_contacts with (security_barrier) as
  select player.id,
    coalesce(case when is_reached then player.email end, typed.email) as email,
    coalesce(case when is_reached then player.phone end, typed.phone) as phone,
    coalesce(case when is_reached then player.telegram end, typed.telegram) as telegram,
    coalesce(case when is_reached then player.telegram_username end, typed.telegram_username) as telegram_username,
    case when is_reached and player.clan_id in (select app.open_clubs()) then player.clan_id end as clan_id
  from (
    -- `offset` has it asked once for each row.
    select id, email, phone, telegram, telegram_username, clan_id, is_reached from public.players cross join lateral (
      select (select app.is_admin()) or players.id in (select app.my_players())
        or players.id in (select app.my_club_players()) as is_reached offset 0) as reach
  ) as player
  left join (
    select distinct on (player_id) * from public.club_contacts where clan_id in (select app.my_staff_clubs())
  ) as typed on typed.player_id = player.id
  where is_reached or typed.player_id is not null;
revoke all on public.player_contacts from anon, authenticated;
grant select on public.player_contacts to authenticated, service_role;

call app.offer_to('anon',
  'public.get_players_public()',
  'public.create_player_safe(text, text, text, text, uuid)');
call app.offer_to('authenticated',
  'public.get_user_profile(uuid)',
  'public.update_player_safe(uuid, text, text)',
  'public.update_player_rating_safe(uuid, integer, text, integer)',
  'public.assign_player_rank_safe(uuid, text)');
