-- Who did what to sessions, lessons, payments and accounts.
create table audit_log (
  id uuid primary key default gen_random_uuid(),
  actor_id uuid references profiles, -- null for automatic actions
  actor_role text check (actor_role in ('student', 'parent', 'teacher', 'admin', 'agent_male', 'agent_female', 'system')),
  action_type text not null, -- course_update, user_login, session_renewed ...
  entity_type text not null,
  entity_id uuid,
  entity_label text,
  details jsonb, -- its shape follows from action_type
  created_at timestamptz not null default now()
);
create index on audit_log (entity_id, created_at);

-- Business rules that the office may force.
create table regles_forcables (
  code text primary key, -- session_terminee_figee, creneau_prof_occupe …
  niveau text,
  forcable boolean not null default true
);

-- One forced rule: who, why, for what. Those of one operation share a group, and its requests carry their ids.
create table forcages (
  id uuid primary key default gen_random_uuid(),
  groupe uuid not null default gen_random_uuid(),
  regle text not null references regles_forcables,
  acteur uuid not null references profiles,
  message text,
  operation text,
  entite_type text,
  entite_id text,
  entite_label text,
  motif text,
  created_at timestamptz not null default now(),
  termine_at timestamptz,
  ok boolean,
  resultat jsonb,
  erreur text
);

-- Whether the present request carries a running authorisation of the caller for the rule.
create function access.forced(rule text) returns boolean
language sql stable security definer set search_path = public, pg_temp as $$
  select exists (select from forcages where regle = rule and acteur = auth.uid() and termine_at is null
    and id::text = any (string_to_array(nullif(current_setting('request.headers', true), '')::jsonb ->> 'x-forcage', ',')))
$$;

create function rpc_autoriser_forcage(
  p_regle text, p_message text default null, p_operation text default null, p_entite_type text default null,
  p_entite_id text default null, p_entite_label text default null, p_motif text default null,
  p_confirmation text default null, p_groupe uuid default null, out id uuid, out groupe uuid
) language plpgsql security definer set search_path = public, pg_temp as $$
declare
  rule regles_forcables := (select r from regles_forcables r where code = p_regle);
begin
  if access.side() is distinct from 'office' then
    raise exception 'Seul le bureau peut forcer une règle.' using errcode = '42501';
  end if;
  if rule.forcable is not true then
    raise exception 'Cette règle ne peut pas être forcée.';
  end if;
  -- Graver rules want a word that the user types.
  if p_confirmation is distinct from (case rule.niveau when 'faible' then 'CONFIRME' when 'eleve' then 'CONSEQUENCES_LUES'
    else coalesce(nullif(p_confirmation, ''), '-') end) then
    raise exception 'La confirmation manque.';
  end if;
  insert into forcages as f (groupe, regle, acteur, message, operation, entite_type, entite_id, entite_label, motif)
  values (coalesce(p_groupe, gen_random_uuid()), p_regle, auth.uid(), p_message, p_operation, p_entite_type, p_entite_id,
    p_entite_label, p_motif)
  returning f.id, f.groupe into id, groupe;
end $$;

create function rpc_forcage_termine(p_groupe uuid, p_ok boolean, p_resultat jsonb default null, p_erreur text default null)
returns jsonb language plpgsql security definer set search_path = public, pg_temp as $$
begin
  update forcages set termine_at = now(), ok = p_ok, resultat = p_resultat, erreur = p_erreur
  where groupe = p_groupe and acteur = auth.uid() and termine_at is null;
  return '{"lignes_modifiees": 0, "integrite": []}';
end $$;

insert into regles_forcables (code, niveau) values ('session_terminee_figee', 'eleve'), ('creneau_prof_occupe', 'faible');
