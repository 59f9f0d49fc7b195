-- Spoken announcements: each account's settings and warning texts, and what the backend said and did.

-- An empty setting takes the value that the column starts with.
create table if not exists voice_settings (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null unique default auth.uid() references auth.users on delete cascade,
  voice_enabled boolean default true,
  voice_language text default 'ru' check (voice_language in ('ru', 'en', 'es', 'fr', 'de')),
  confidence_threshold numeric default 0.7 check (confidence_threshold between 0.5 and 1),
  auto_confirm_critical boolean default false,
  volume_level integer default 80 check (volume_level between 0 and 100),
  voice_speed numeric default 1 check (voice_speed between 0.5 and 2),
  voice_provider text default 'elevenlabs' check (voice_provider in ('elevenlabs', 'system')),
  elevenlabs_voice text default 'Aria'
    check (elevenlabs_voice in ('Aria', 'Roger', 'Sarah', 'George', 'Charlotte')),
  browser_tts_fallback boolean default true,
  warning_intervals jsonb default '{
    "five_minutes": true, "two_minutes": true, "one_minute": true,
    "thirty_seconds": true, "ten_seconds": true}',
  updated_at timestamptz not null default now()
);

create table if not exists voice_time_intervals (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  name text not null,
  -- Before the end of a level.
  seconds integer not null check (seconds > 0),
  message text not null check (btrim(message) <> ''),
  is_active boolean not null default true
);
create index if not exists voice_time_intervals_user_id_idx on voice_time_intervals (user_id, seconds desc);

create table if not exists voice_announcements (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid references tournaments on delete cascade,
  message text not null,
  -- 'voice', 'system', 'scheduled' or a later sender's own word.
  announcement_type text not null default 'voice',
  auto_generated boolean not null default false,
  scheduled_at timestamptz,
  delivered_at timestamptz,
  created_at timestamptz not null default now()
);
create index if not exists voice_announcements_tournament_id_idx
  on voice_announcements (tournament_id, created_at desc);
create index if not exists voice_announcements_created_at_idx on voice_announcements (created_at desc);

create table if not exists voice_commands_log (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid references tournaments on delete cascade,
  command text not null,
  success boolean not null,
  execution_time_ms integer,
  created_at timestamptz not null default now()
);
create index if not exists voice_commands_log_tournament_id_idx
  on voice_commands_log (tournament_id, created_at desc);
create index if not exists voice_commands_log_created_at_idx on voice_commands_log (created_at desc);

call app.keep_updated_at('voice_settings');
call app.publish_changes('voice_settings', 'voice_time_intervals', 'voice_announcements');

-- Rights
call app.reset_access('voice_settings', 'voice_time_intervals', 'voice_announcements', 'voice_commands_log');

grant select, insert, update, delete on voice_settings, voice_time_intervals to authenticated;
create policy "own settings" on voice_settings to authenticated using (user_id = (select auth.uid()));
create policy "own warnings" on voice_time_intervals to authenticated using (user_id = (select auth.uid()));

grant select on voice_announcements, voice_commands_log to authenticated;
grant update (delivered_at) on voice_announcements to authenticated;
create policy "staff of the tournament's club" on voice_announcements to authenticated
  using ((select app.is_admin()) or tournament_id in (select app.my_tournaments()));
create policy "staff of the tournament's club" on voice_commands_log for select to authenticated
  using ((select app.is_admin()) or tournament_id in (select app.my_tournaments()));
