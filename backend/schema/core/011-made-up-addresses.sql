-- Whom another service vouches for, or a club has noted without an address, has one that is made up: `telegram_5@…`. It tells who
-- he is, and no mail reaches it. Real addresses look alike (`telegram_ivan@mail.ru`, `anna@botkin.ru`), so everybody asks here;
-- `src/core/made-up-email.ts` answers the same to pages and services.

create or replace function app.is_made_up(address text) returns boolean
language sql immutable parallel safe as $$
  select address like '%.invalid'
$$;

-- What opens an account that has this address: 'email', 'telegram', 'phone' or 'vk'.
create or replace function app.way_by(address text) returns text
language sql immutable parallel safe as $$
  select case when address not like '%.invalid' then 'email'
    else substring(address from '^([a-z]+)_\d+@(?:bot\d+\.[0-9a-f-]{36}\.)?accounts\.tavrello\.invalid$') end
$$;

-- The club whose own bot vouches for the address; null for all others.
create or replace function app.club_vouching_for(address text) returns uuid
language sql immutable parallel safe as $$
  select substring(address from '^telegram_\d+@bot\d+\.([0-9a-f-]{36})\.accounts\.tavrello\.invalid$')::uuid
$$;

-- How the addresses of those end for whom a club's bot vouches; without one, of those who come by the platform's own ways.
create or replace function app.made_up_domain(bot text default null, club uuid default null) returns text
language sql immutable parallel safe as $$
  select '@' || coalesce('bot' || bot || '.' || club || '.', '') || 'accounts.tavrello.invalid'
$$;
