-- Receipts for what players pay the platform. Each is written together with its payment, so that none is forgotten and
-- none made twice, also while the service that registers them is away.
set local check_function_bodies = off;

create table if not exists fiscal_receipts (
  -- The service knows it by this, however often it is sent.
  id uuid primary key default gen_random_uuid(),
  number bigint generated always as identity,
  payment_id uuid unique references diamond_transactions on delete set null,
  -- In kopecks.
  amount bigint not null check (amount > 0),
  is_test boolean not null,
  status text not null default 'pending' check (status in ('pending', 'sent', 'fiscal', 'error')),
  -- Why it isn't registered yet.
  problem text,
  -- What the service has said of it: the number of the fiscal document, and its page at the operator.
  document text,
  link text,
  created_at timestamptz not null default now(),
  tried_at timestamptz
);
create index if not exists fiscal_receipts_number_idx on fiscal_receipts (number desc);
create index if not exists fiscal_receipts_waiting_idx on fiscal_receipts (tried_at) where status = 'pending';

create or replace function app.owe_receipt() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.fiscal_receipts (payment_id, amount, is_test)
    -- Five diamonds a rouble.
    select new.id, new.amount * 20::bigint, is_test
    from public.cms_integrations, coalesce(config -> 'test_mode' <> 'false', true) as is_test
    where integration_name = 'orange_data' and is_active
      and coalesce(config -> 'auto_fiscalization' <> 'false', true)
      -- What was given for the asking is no income.
      and (is_test or not public.sells_diamonds());
  return null;
end $$;
create or replace trigger owe_receipt after insert on diamond_transactions
  for each row when (new.transaction_type = 'purchase') execute function app.owe_receipt();

-- The next one to send, as the service wants it; null when there is none. Where no answer comes, it is sent again a
-- minute later.
create or replace function public.take_receipt() returns jsonb
language sql set search_path = '' as $$
  with taken as (
    update public.fiscal_receipts set tried_at = now() where id = (
      select id from public.fiscal_receipts
      where status = 'pending' and (tried_at is null or tried_at < now() - interval '1 minute')
        and exists (select from public.cms_integrations where integration_name = 'orange_data' and is_active)
      order by tried_at nulls first, number limit 1 for update skip locked)
    returning *
  )
  select jsonb_build_object(
    'id', taken.id,
    'amount', taken.amount,
    'email', coalesce(nullif(player.email, ''), config ->> 'organization_email'),
    'test_mode', taken.is_test,
    'items', jsonb_build_array(jsonb_build_object(
      'name', concat_ws(' ', 'Алмазы:', payment.amount),
      'price', taken.amount,
      'quantity', 1,
      'vat', case config ->> 'tax_system' when 'osn' then 'vat20' else 'none' end)))
  from taken
    join public.cms_integrations on integration_name = 'orange_data'
    left join public.diamond_transactions as payment on payment.id = taken.payment_id
    left join public.players as player on player.id = payment.player_id
$$;

call app.reset_access('fiscal_receipts');
grant select, update (status, tried_at) on fiscal_receipts to authenticated;
create policy "administrators read receipts" on fiscal_receipts for select to authenticated
  using ((select app.is_admin()));
create policy "administrators send refused ones again" on fiscal_receipts for update to authenticated
  using (status = 'error' and (select app.is_admin())) with check (status = 'pending');
call app.offer_to('service_role', 'public.take_receipt()');
call app.follow_statements('fiscal_receipts', 'tell_receipts', 'app.tell_of_list(''integrations:receipts:record'')');
