-- Founding a club makes everything that its founder needs to run it, or nothing. Without a choice it gets any of the
-- first emblems and seals.
create or replace function public.create_club(
  p_name text, p_description text default null, p_emblem_id integer default null, p_seal_id integer default null
) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  account constant uuid := auth.uid();
  head uuid;
  club uuid;
begin
  if account is null then
    perform app.refuse('Необходимо авторизоваться');
  elsif app.is_guest() then
    perform app.refuse('Клуб создаёт тот, у кого есть аккаунт. Добавьте email к своему игроку');
  elsif app.vouching_club(account) is not null then
    perform app.refuse('Сначала добавьте email: бот клуба подтверждает вас только этому клубу');
  elsif btrim(coalesce(p_name, '')) = '' then
    raise exception 'Введите название клуба';
  end if;
  select id into head from public.players
    where account in (user_id, auth_id) and bot_kind is null order by created_at limit 1;
  if head is null then
    insert into public.players (name, email, user_id)
      select coalesce(nullif(btrim(raw_user_meta_data ->> 'display_name'), ''),
                      nullif(btrim(raw_user_meta_data ->> 'full_name'), ''), 'Новый игрок'),
             case when not app.is_made_up(email) then email end, id
      from auth.users where id = account
      returning id into head;
  end if;
  begin
    insert into public.clans (name, description, don_player_id, owner_id, emblem_id, seal_id)
      values (btrim(p_name), nullif(btrim(p_description), ''), head, account,
              coalesce(p_emblem_id, 1 + floor(random() * 5)), coalesce(p_seal_id, 1 + floor(random() * 5)))
      returning id into club;
  exception when unique_violation then
    raise exception 'Клуб с таким названием уже есть' using errcode = 'PT409';
  end;
  insert into public.clan_members (clan_id, player_id, hierarchy_role) values (club, head, 'don')
    on conflict (player_id, clan_id) do update set hierarchy_role = 'don';
  insert into public.club_staff (clan_id, player_id, role, permissions, is_active, accepted_at)
    select club, head, 'owner', jsonb_build_object('manage_tournaments', true, 'manage_players', true,
                                                   'manage_staff', true, 'view_analytics', true), true, now()
    -- Where the club itself has made its head the owner already.
    where not exists (select from public.club_staff where clan_id = club and player_id = head);
  return club;
end $$;

call app.offer_to('authenticated', 'public.create_club(text, text, integer, integer)');
