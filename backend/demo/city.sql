-- What a city of clubs leaves behind in some years, beside the demo and in its clubs: many rows, made by the database itself.
-- Sizes stand in `city_size`. Nothing is told of these rows and no trigger sees them, so what follows from them is counted at
-- the end.

set local session_replication_role = replica;
set local work_mem = '128MB';

-- Ids in a row are stored much faster than random ones.
create function pg_temp.nth_id(kind text, n bigint) returns uuid language sql immutable as $$
  select rpad(lpad(to_hex(n), 12, '0') || '40008000' || kind, 32, '0')::uuid
$$;

create temporary table city_clubs on commit drop as
  with founded as (
    insert into clans (name, is_public, has_chosen_visibility, created_at)
      select 'Клуб №' || n, n % 10 > 0, true, began from city_size, generate_series(1, clubs) as n returning id, created_at
  )
  -- The busiest of the demo's clubs stays the busiest.
  select id, row_number() over (order by games desc, id) as nth from (
    select id, 0 as games from founded
    union all select id, (select count(*) from tournaments where clan_id = clans.id) from clans
  ) as clubs;

-- A quarter has an account. Some have the name and the number of somebody whom another club has noted.
create temporary table city_people on commit drop as
  select n, known, gen_random_uuid() as id, case when n % 4 = 0 then gen_random_uuid() end as account,
    began + (now() - began) * n / players as since,
    first[1 + known % 18] || ' ' || last[1 + known / 18 % 18] || ' ' || known / 324 + 1 as name,
    (select id from city_clubs where nth = ceil(power(chance, 1.5) * (select count(*) from city_clubs))) as club
  from city_size cross join generate_series(1, players) as n
    cross join lateral (select n * 7 % (players * 9 / 10) as known, random() + n * 0 as chance) as one
    cross join (select
      string_to_array('Анна Борис Вера Глеб Дина Егор Жанна Захар Инна Кирилл Лара Марк Нина Олег Полина Роман Софья Тимур', ' '),
      string_to_array('Акула Баттон Вист Громов Дуплет Ёлкин Жук Зимин Искра Колл Лис Морозов Норд Омут Пик Рейз Север Тёрн', ' ')
    ) as names (first, last);
insert into auth.users (id, email, email_confirmed_at, created_at)
  select account, 'city' || n || '@tavrello.local', since, since from city_people where account is not null;
insert into profiles (user_id, email, full_name, created_at)
  select account, 'city' || n || '@tavrello.local', name, since from city_people where account is not null;
insert into players (id, name, phone, email, user_id, auth_id, clan_id, created_at)
  select id, name, '+7 999 ' || 1000000 + known, case when account is not null then 'city' || n || '@tavrello.local' end,
    account, account, case when account is null then club end, since
  from city_people;

-- Whoever has an account also comes to two other clubs.
insert into clan_members (clan_id, player_id, shares_contacts, is_own, joined_at)
  select club, id, true, account is not null, since from city_people
  union all
  select clubs.id, people.id, true, true, since from city_people as people join city_clubs as clubs
      on nth in (1 + n % (select count(*) from city_clubs), 1 + n / 100 % (select count(*) from city_clubs))
    where account is not null and clubs.id <> club
  on conflict do nothing;
insert into app.joined_clubs
  select player_id, member.clan_id from clan_members as member join players on players.id = player_id where user_id is not null
  on conflict do nothing;
update clans set don_player_id = head.id, owner_id = account from (
    select distinct on (club) club, id, account from city_people where account is not null order by club, n) as head
  where clans.id = club and don_player_id is null;
insert into club_staff (clan_id, player_id, role, accepted_at)
  select id, don_player_id, 'owner', created_at from clans where don_player_id is not null on conflict do nothing;

-- Tournaments, and who came: regulars often, most members now and then.
create temporary table city_evenings on commit drop as
  select gen_random_uuid() as id, n, began + (now() - interval '1 day' - began) * n / tournaments as at,
    (select id from city_clubs where nth = ceil(power(chance, 1.5) * (select count(*) from city_clubs))) as club
  from city_size cross join generate_series(1, tournaments) as n cross join lateral (select random() + n * 0 as chance) as one;
insert into tournaments (id, clan_id, name, start_time, started_at, finished_at, created_at, status, is_published, is_archived,
    tournament_format, participation_fee, reentry_fee, max_players, players_per_table, current_level)
  select id, club, 'Вечер №' || n, at, at, at + interval '4 hours', at - interval '7 days', 'finished', true,
    at < now() - interval '90 days', (array['freezeout', 'knockout', 'reentry-additional'])[1 + n % 3], 500, 500, 60, 9, 12
  from city_evenings;
insert into blind_levels (tournament_id, level, small_blind, big_blind)
  select id, level, 50 * level, 100 * level from city_evenings, generate_series(1, 12) as level;

create temporary table city_members on commit drop as
  select clan_id as club, player_id, row_number() over (partition by clan_id order by joined_at, player_id) as nth from clan_members;
create temporary table city_entries on commit drop as
  with chosen as materialized (
    select evening.*, ceil(power((guest + random()) / entrants, 2) * members)::bigint as nth
    from city_size cross join city_evenings as evening cross join generate_series(0, entrants - 1) as guest
      join (select club, count(*) as members from city_members group by club) as sizes using (club)
  )
  select *, row_number() over (partition by tournament_id order by random()) as place,
    pg_temp.nth_id('a', row_number() over (order by n)) as id
  from (select distinct id as tournament_id, n, club, at, player_id from chosen join city_members using (club, nth)) as came;
insert into tournament_registrations (id, tournament_id, player_id, status, chips, reentries, rebuys, final_position, position,
    eliminated_at, created_at, updated_at)
  select id, tournament_id, player_id, 'eliminated', 0, place % 3, place % 3, place, place,
    at + interval '4 hours' - place * interval '5 min', at - place * interval '1 hour', at + interval '4 hours'
  from city_entries;
insert into game_results (id, tournament_id, game_id, clan_id, player_id, position, elo_before, elo_after, elo_change, created_at,
    counted_at)
  select id, tournament_id, tournament_id, club, player_id, place, rated - gained, rated, gained, at, at + interval '4 hours' from (
    select *, 100 + sum(gained) over (partition by club, player_id order by at, tournament_id) as rated
    from city_entries, lateral (select case when place <= 5 then 600 / place else 0 end as gained) as won) as results;
insert into knockouts (tournament_id, eliminator_id, eliminated_id, bounty_rps, created_at)
  select tournament_id, winner.player_id, loser.player_id, 50, loser.at + interval '4 hours' - loser.place * interval '5 min'
  from city_entries as loser join city_entries as winner using (tournament_id)
  where loser.n % 3 = 1 and winner.place = 1 + loser.place / 4 and loser.place > 1;
insert into app.entry_notes (tournament_id, entry_id, before, eliminated_at)
  select tournament_id, id, jsonb_build_object('id', id, 'player_id', player_id), at + interval '4 hours' - place * interval '5 min'
  from city_entries;

-- Online tournaments of six, each played at one table.
create temporary table city_tables on commit drop as
  select gen_random_uuid() as id, gen_random_uuid() as tournament, n, began + (now() - interval '1 day' - began) * n / online as at
  from city_size, generate_series(1, online) as n;
insert into online_poker_tournaments (id, name, status, prize_pool, created_at, started_at, finished_at, current_level)
  select tournament, 'Спутник №' || n, 'completed', 9000, at, at, at + interval '2 hours', 10 from city_tables;
insert into poker_tables (id, name, table_type, tournament_id, created_at, closed_at)
  select id, 'Стол 1', 'tournament', tournament, at, at + interval '2 hours' from city_tables;
create temporary table city_seats on commit drop as
  with chosen as materialized (
    select id, tournament, at, seat,
      ceil(power((seat + random()) / 6, 2) * (select count(*) from players where auth_id is not null))::bigint as nth
    from city_tables cross join generate_series(0, 5) as seat
  )
  select distinct on (id, player_id) id, tournament, at, seat, player_id
  from chosen join (
    select id as player_id, row_number() over (order by created_at, id) as nth from players where auth_id is not null) as online
    using (nth);
insert into online_poker_tournament_participants (tournament_id, player_id, status, finish_position, prize_amount,
    registered_at, eliminated_at)
  select tournament, player_id, 'eliminated', seat + 1, case when seat < 3 then 3000 else 0 end, at, at + interval '2 hours'
  from city_seats;
create temporary table city_hands on commit drop as
  select pg_temp.nth_id('b', n * hands + nth) as hand, id, at + nth * interval '14 s' as at
  from city_size, city_tables, generate_series(1, hands) as nth;
insert into poker_hands (id, table_id, phase, pot, small_blind, big_blind, ante, winners, setup, created_at, started_at,
    completed_at)
  select hand, id, 'complete', 300, 50, 100, 0, '[]', '{"posts": []}', at, at, at + interval '12 s' from city_hands;
insert into poker_hand_players (id, hand_id, player_id, seat_number, stack_start, stack_end, hole_cards, bet_amount, won_amount,
    created_at)
  select pg_temp.nth_id('c', row_number() over (order by hand)), hand, player_id, seat, 5000,
    case seat when 0 then 5200 when 1 then 4900 when 2 then 4900 else 5000 end, '{As,Kd}', 100, 0, city_hands.at
  from city_hands join city_seats using (id);
insert into poker_actions (id, hand_id, player_id, seat_number, phase, action_type, amount, action_order, created_at)
  select pg_temp.nth_id('d', row_number() over (order by hand)), hand, player_id, seat, 'preflop',
    case when seat < 3 then 'call' else 'fold' end, 100, seat, city_hands.at
  from city_hands join city_seats using (id) where seat < 4;
insert into diamond_wallets (player_id, balance, total_purchased) select id, 5000, 5000 from city_people where account is not null;
insert into diamond_transactions (wallet_id, player_id, amount, balance_before, balance_after, transaction_type, created_at)
  select wallet.id, player_id, 500, 500 * nth, 500 * nth + 500, 'purchase', since + (now() - since) * nth / 10
  from diamond_wallets as wallet join city_people as people on people.id = player_id, generate_series(0, 9) as nth;

analyze;
select app.recount_players(array(select id from players));
select app.recount_club_players(id, array(select distinct player_id from game_results where clan_id = clans.id)) from clans;
select app.recount_hands();
select app.hide_people(array(select id from players));
delete from app.result_counts;
insert into app.result_counts select clan_id, count(*) from game_results group by clan_id;
insert into app.changed_clubs select id from clans;
insert into app.changed_names select distinct name from players;
select app.settle_names();
delete from app.changed_people;
select app.count_people(array(select id from players));
delete from app.people_totals;
