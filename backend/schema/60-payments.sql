-- One instalment that a student owes for a session.
create table payments (
  id uuid primary key default gen_random_uuid(),
  student_id uuid not null references profiles,
  session_id uuid references sessions,
  amount numeric not null,
  currency text default 'EUR',
  status text not null check (status in ('paid', 'pending', 'scheduled', 'late', 'failed', 'debt', 'waived',
    'suspended', 'refunded', 'partially_refunded', 'cancelled')),
  due_date date,
  paid_date date,
  method text,
  created_at timestamptz not null default now()
);

-- The automatic card charge of one session for one paying student.
create table subscriptions (
  id uuid primary key default gen_random_uuid(),
  session_id uuid not null references sessions,
  student_id uuid not null references profiles, -- the payer
  plan_type text not null check (plan_type in ('4weeks', 'monthly')),
  plan_label text, -- Abonnement 4 semaines, Abonnement mensuel
  plan_price numeric, -- as the device showed it: whoever charges takes the session's price
  plan_currency text not null default 'EUR',
  billing_day integer check (billing_day between 1 and 28), -- monthly plans only
  status text not null,
  stripe_subscription_id text,
  stripe_customer_id text,
  requested_at timestamptz,
  reviewed_at timestamptz,
  reviewed_by uuid references profiles,
  review_note text,
  activated_at timestamptz,
  next_billing_at timestamptz,
  cancel_at timestamptz, -- scheduled end
  cancellation_requested_at timestamptz,
  cancelled_at timestamptz,
  cancellation_note text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
comment on column subscriptions.status is 'pending_request, pending_payment, active, trialing, past_due, cancelled';
create unique index subscriptions_open_session_key on subscriptions (session_id)
  where status in ('pending_request', 'pending_payment', 'active');
create trigger touch before update on subscriptions for each row execute function rules.touch();

-- A student asks to change a subscription.
create table subscription_change_requests (
  id uuid primary key default gen_random_uuid(),
  subscription_id uuid not null references subscriptions,
  student_id uuid not null references profiles,
  request_type text not null check (request_type in ('frequency_change', 'billing_date_change', 'cancellation')),
  status text not null default 'pending',
  request_data jsonb, -- {new_plan_type, billing_day}; older rows plan_type
  reason text,
  reviewed_at timestamptz,
  reviewed_by uuid references profiles,
  review_note text,
  created_at timestamptz not null default now()
);

-- One row, id 1: the PayPal fee shown in the checkout.
create table payment_settings (
  id integer primary key default 1 check (id = 1),
  paypal_fee_pct numeric default 7.5,
  updated_at timestamptz default now()
);

-- One row, id 1: bank-transfer settings.
create table wise_settings (
  id integer primary key default 1 check (id = 1),
  is_enabled boolean default false,
  iban text,
  bic text,
  beneficiary_name text,
  beneficiary_address text,
  bank_name text,
  bank_address text,
  default_currency text default 'EUR',
  reference_prefix text default 'NVR',
  payment_delay_days integer default 7,
  amount_tolerance_pct numeric default 0,
  instructions_note text,
  updated_at timestamptz default now()
);

create index on payments (student_id);
create index on payments (session_id);
create index on subscriptions (student_id);
