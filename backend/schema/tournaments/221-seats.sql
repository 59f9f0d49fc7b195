-- Who sits where.

-- The seat of somebody who comes in while the others play: the one that a screen has drawn for him, or when somebody sits
-- there by now one by lot, where the fewest sit. Empty tables are the last to open. Null before the draw.
create or replace function app.draw_seat(tournament public.tournaments, wanted integer default null) returns integer
language sql volatile as $$
  with held as (
    select seat_number, (seat_number - 1) / tournament.players_per_table as board, app.in_play(status) as plays
    from public.tournament_registrations
    where tournament_id = tournament.id and status <> 'eliminated' and seat_number is not null
  ),
  boards as (select board, count(*) as players from held group by board)
  select seat
  from generate_series(
    1, tournament.players_per_table * (select max(board) + 2 from held having bool_or(plays))) as seat
  left join boards on board = (seat - 1) / tournament.players_per_table
  where seat not in (select seat_number from held)
  order by seat is distinct from wanted, players, (seat - 1) / tournament.players_per_table, random()
  limit 1
$$;

-- The seat of somebody who is back: the one that he had. If it is taken by now, or his table broken, it is the one that a screen
-- has drawn for him, or another one.
create or replace function app.seat_again(
  tournament public.tournaments, seat integer, wanted integer default null
) returns integer
language sql volatile as $$
  select case when bool_and(seat_number <> seat) then seat else coalesce(app.draw_seat(tournament, wanted), wanted, seat) end
  from public.tournament_registrations, coalesce(tournament.players_per_table, 9) as table_size
  where tournament_id = tournament.id and status <> 'eliminated'
    and (seat_number - 1) / table_size = (seat - 1) / table_size
$$;

-- Seats one player, or with an empty seat lets him stand up. `p_from_seat` is where the director saw
-- him: if somebody has moved him since, he stays there. Whoever seats players by hand on a board needs no draw: the tables
-- have the size that it shows.
create or replace function public.move_player_seat(
  p_tournament_id uuid, p_player_id uuid, p_seat_number integer default null, p_from_seat integer default null,
  p_players_per_table integer default null, p_key uuid default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
  entry public.tournament_registrations;
  neighbour text;
begin
  select * into entry from public.tournament_registrations
    where tournament_id = tournament.id and player_id = p_player_id;
  if entry.id is null then
    raise exception 'Игрок не участвует в турнире' using errcode = 'PT404';
  elsif not app.note_change('move_player_seat', p_key, tournament.id) then
    return;
  end if;
  perform app.insist_on_play(tournament);
  if entry.status = 'eliminated' then
    raise exception 'Игрок уже выбыл' using errcode = 'PT409';
  elsif coalesce(entry.seat_number, 0) <> p_from_seat then
    raise exception 'Игрока уже пересадили'
      using errcode = case when entry.seat_number = p_seat_number then 'PT410' else 'PT409' end;
  end if;
  select name into neighbour from public.tournament_registrations
    join public.players on players.id = player_id
    where tournament_id = tournament.id and seat_number = p_seat_number and status <> 'eliminated'
      and player_id <> p_player_id;
  if found then
    raise exception 'Место уже занято: %', neighbour using errcode = 'PT409';
  end if;
  if app.in_play(entry.status) and p_seat_number is not null and p_players_per_table <> coalesce(tournament.players_per_table, 0)
    and (tournament.players_per_table is null or not exists (
      select from public.tournament_registrations
        where tournament_id = tournament.id and app.in_play(status) and seat_number is not null
    ))
  then
    update public.tournaments set players_per_table = p_players_per_table where id = tournament.id;
  end if;
  update public.tournament_registrations set seat_number = p_seat_number
    where tournament_id = tournament.id and player_id = p_player_id;
end $$;

-- Seats many at once, all or nobody: `p_seats` is a list of {player_id, seat_number, from_seat}, where an
-- empty seat lets the player stand up. `from_seat` is where the director saw him, 0 for no seat: if somebody
-- has moved him since, nobody moves. Players who are not named keep their seats, unless the tables change
-- their size (seat numbers then mean other places) or a player in play needs the seat of one who is not. `p_emptied` are the tables
-- that everybody leaves: somebody who has sat down there since isn't left alone, and nobody moves either.
create or replace function public.assign_tournament_seats(
  p_tournament_id uuid, p_seats jsonb, p_players_per_table integer default null, p_key uuid default null,
  p_emptied jsonb default '[]'
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(p_tournament_id);
  resized boolean := p_players_per_table <> coalesce(tournament.players_per_table, 9);
  table_size integer := coalesce(p_players_per_table, tournament.players_per_table, 9);
  crowded integer;
begin
  if not app.note_change('assign_tournament_seats', p_key, tournament.id) then
    return;
  end if;
  perform app.insist_on_play(tournament);
  if exists (
    select from public.tournament_registrations as entry
      left join jsonb_to_recordset(p_seats) as sent (player_id uuid, from_seat integer) using (player_id)
      where entry.tournament_id = tournament.id and entry.status <> 'eliminated'
        and (coalesce(entry.seat_number, 0) <> sent.from_seat
          or sent.player_id is null and app.in_play(entry.status)
            and p_emptied @> to_jsonb((entry.seat_number - 1) / coalesce(tournament.players_per_table, 9) + 1))
  ) then
    raise exception 'Рассадку уже изменил другой директор' using errcode = 'PT409';
  end if;
  with sent as (
    select * from jsonb_to_recordset(p_seats) as sent (player_id uuid, seat_number integer)
  )
  update public.tournament_registrations as entry
    set seat_number = case when known.status <> 'eliminated' then sent.seat_number end
    from public.tournament_registrations as known left join sent using (player_id)
    where known.tournament_id = tournament.id and known.id = entry.id
      and (sent.player_id is not null or resized or known.status = 'eliminated'
        or not app.in_play(known.status) and known.seat_number in (select sent.seat_number from sent))
      and entry.seat_number is distinct from sent.seat_number;
  select seat_number into crowded from public.tournament_registrations
    where tournament_id = tournament.id and status <> 'eliminated' and seat_number is not null
    group by seat_number having count(*) > 1 limit 1;
  if found then
    raise exception 'Уже занято: стол %, место %',
      (crowded - 1) / table_size + 1, (crowded - 1) % table_size + 1 using errcode = 'PT409';
  end if;
  update public.tournaments set players_per_table = p_players_per_table
    where id = tournament.id and players_per_table is distinct from p_players_per_table
      and p_players_per_table is not null;
end $$;

call app.offer_to('authenticated',
  'public.move_player_seat(uuid, uuid, integer, integer, integer, uuid)',
  'public.assign_tournament_seats(uuid, jsonb, integer, uuid, jsonb)');
