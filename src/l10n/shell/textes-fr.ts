/*
 * Holds the French wording of the app's shell as one plain object, and derives from it the type
 * that a table in any language must fit. Fixed sentences are strings; those with a number, a name
 * or a date inside are functions that the caller runs with the value. Values are inserted as they
 * come, without rounding or formatting, so the caller prepares them. The entry refus is null here,
 * which makes failureWords fall back on the refusal's own text; its cast keeps the type open for
 * tables that do have words for each code.
 */
import type { RefusalCode } from '../../core/client/refusals';

/** The shell's texts in French. This table sets the keys of the four others. */
export const fr = {
  chargement: 'Chargement…',
  connexionInvite: 'Connectez-vous avec le compte de votre espace Nuvrel.',
  email: 'E-mail',
  motDePasse: 'Mot de passe',
  voirMotDePasse: 'Afficher le mot de passe',
  pasDeReseau: 'Pas de connexion internet. Vérifiez le réseau puis réessayez.',
  serviceEnPanne: 'Le service est en panne pour le moment. Réessayez dans quelques minutes.',
  changeEntreTemps:
    "Quelqu'un d'autre a changé ceci entre-temps : rien n'a été envoyé. Vérifiez ce qui est affiché, puis envoyez de nouveau.",
  identifiantsFaux: 'E-mail ou mot de passe incorrect.',
  tropDeConnexions: 'Trop de connexions depuis ce réseau en ce moment. Réessayez dans une minute.',
  connexionEnCours: 'Connexion…',
  seConnecter: 'Se connecter',
  langue: 'Langue',

  mdp: {
    forgotTitle: 'Mot de passe oublié ?',
    forgotText: 'Saisissez votre email. Vous recevrez un lien pour réinitialiser votre mot de passe.',
    sentTitle: '✅ Email envoyé',
    sentText:
      "Consultez votre boîte mail (et les indésirables). Si vous ne recevez rien, vérifiez que l'adresse est bien celle liée à votre compte.",
    forgotErr: "Impossible d'envoyer l'email. Vérifiez l'adresse et réessayez.",
    cancel: 'Annuler',
    sending: 'Envoi...',
    send: 'Envoyer',
    resetTitle: 'Nouveau mot de passe',
    resetText: 'Choisissez votre nouveau mot de passe (8 caractères au minimum).',
    newPwd: 'Nouveau mot de passe',
    confirmPwd: 'Confirmez le mot de passe',
    resetSave: 'Enregistrer',
    resetMismatch: 'Les deux mots de passe ne sont pas identiques.',
    resetWeak: 'Le mot de passe doit contenir au moins 8 caractères.',
    resetExpired:
      'Ce lien a expiré ou a déjà servi. Cliquez sur « Mot de passe oublié ? » pour en recevoir un nouveau.',
    resetFailed: "Le mot de passe n'a pas pu être enregistré. Réessayez.",
    resetDone: '✅ Mot de passe enregistré. Connectez-vous maintenant avec votre nouveau mot de passe.',
    collerLien: "J'ai reçu le lien : le coller ici",
    lienLibelle: 'Lien reçu par e-mail',
    lienInvalide: "Ce lien n'est pas reconnu. Copiez le lien complet reçu par e-mail.",
    continuer: 'Continuer',
    close: 'Fermer',
  },

  profil: 'Mon profil',
  seDeconnecter: 'Se déconnecter',
  sortie: {
    titre: 'Se déconnecter maintenant ?',
    sansReseau:
      "Il n'y a pas de réseau : après la déconnexion, personne ne pourra se connecter sur cet appareil avant le retour du réseau.",
    sansEnvoi:
      "Ce que vous avez écrit sans connexion n'est pas encore envoyé. L'envoi se fera quand vous vous reconnecterez sur cet appareil.",
  },
  // A string and not a number, so that a version such as "2.10" keeps its last zero.
  version: (version: string) => `Version ${version}`,
  bureauTitre: 'Espace du bureau',
  bureauTexte: "L'administration et le secrétariat restent sur le site, avec toutes leurs fonctions.",
  bureauBouton: "Ouvrir l'espace du bureau",

  roles: {
    student: 'Élève',
    parent: 'Parent',
    teacher: 'Professeur',
    admin: 'Administration',
    bureau: 'Secrétariat',
  },
  sections: {
    page: '',
    accueil: 'Accueil',
    support: 'Support',
    planning: 'Planning',
    devoirs: 'Devoirs',
    suivi: 'Suivi',
    absences: 'Absences',
    notifications: 'Notifications',
  },

  autresPages: 'Autres pages',
  enfantsErreur: 'Impossible de charger vos enfants. Réessayez plus tard.',
  chargeAuRetour: 'Pas de connexion internet. Tout se chargera dès qu’elle reviendra.',
  monEspace: 'Mon espace',
  choisirEnfant: 'Choisissez un enfant.',
  majImpossible: 'Mise à jour impossible (réseau ?). Nouvel essai automatique.',
  reessayer: 'Réessayer',
  echecGeneral: "L'opération n'a pas abouti. Réessayez.",
  faitGeneral: "C'est fait.",
  contacterBureau: 'Contacter le bureau',
  rien: 'Rien pour le moment.',
  reserveEleves: 'Réservé aux étudiants.',
  reserveProfs: 'Cette page est réservée aux professeurs.',
  retour: 'Retour',
  pagePanne: "Cette page n'a pas pu s'afficher dans l'application.",
  partieManquante: "Il manque une partie de l'application. Réessayez : la page sera rechargée.",
  /** Services refuse in French. */
  refus: null as Record<RefusalCode, string> | null,
  ouvrirSurSite: 'Ouvrir sur le site',

  appareil: {
    support: 'Nouveau message du support',
    // The noun is plural whatever the number, so the sentence suits two or more: 3 gives "3
    // nouveautés sur votre compte". As a function, the entry lets another table choose the noun's
    // form by the number, which Russian and Arabic need.
    plusieurs: (nombre: number) => `${nombre} nouveautés sur votre compte`,
    majTitre: 'Nouvelle version de Nuvrel',
    majCorpsAndroid: 'Appuyez pour la télécharger : elle s’installe par-dessus, sans rien perdre.',
  },
  maj: {
    titreAndroid: 'Nouvelle version disponible',
    texteAndroid: 'Téléchargez-la : elle s’installe par-dessus, sans rien perdre.',
    boutonAndroid: 'Télécharger',
  },

  essaiLibre: {
    titre: 'Classe d’essai — à tout moment',
    texte:
      'Votre classe d’essai personnelle : testez le micro, la caméra, le partage d’écran et le tableau quand vous voulez. Aucun élève, rien n’est compté.',
    bouton: 'Essayer la classe',
  },
  essai: {
    titre: 'Cours d’essai — 30 minutes',
    texte:
      'Préparé par le bureau pour essayer la classe : appuyez sur « Rejoindre » comme pour un vrai cours. Aucun élève, rien n’est compté.',
  },

  photo: {
    prendre: 'Prendre une photo du devoir',
    titre: 'Photographier votre devoir',
    declencher: 'Prendre la photo',
    encore: 'Photo suivante',
    // The number stands in brackets after the words, so nothing has to agree with it: 1 gives
    // "Ajouter au devoir (1)" and 4 gives "Ajouter au devoir (4)".
    ajouter: (nombre: number) => `Ajouter au devoir (${nombre})`,
    retirer: 'Retirer',
    conseil: 'Une photo par page, bien à plat et lisible.',
    cameraRefusee: "La caméra n'est pas accessible. Vérifiez qu'elle est branchée et autorisée, puis réessayez.",
  },

  semainePrecedente: 'Semaine précédente',
  semaineSuivante: 'Semaine suivante',
  cetteSemaine: 'Cette semaine',
  // The sentence says that the hours shown are those of the reader's computer, so the zone passed
  // in must be the one the hours were worked out in. "Europe/Paris" appears in the brackets just
  // as it is.
  fuseau: (zone: string) => `Heures affichées : heure de votre ordinateur (${zone})`,
  planningErreur: "Le planning n'a pas pu être mis à jour (réseau ?). Nouvel essai automatique.",
  planningChargement: 'Chargement du planning…',
  aucunCours: 'Aucun cours',
  aujourdhui: "Aujourd'hui",
  // The abbreviation is the same in the singular and the plural, so 1 and 45 need no separate
  // forms. Nothing is turned into hours: 90 stays "90 min".
  minutes: (nombre: number) => `${nombre} min`,
  // "avec" keeps its form before a vowel, so any name can follow. An empty name would leave the
  // word hanging, so the caller needs one to show.
  avec: (nom: string) => `avec ${nom}`,
  // The date comes already put into words and without an article, since "au" holds it: "3 mars"
  // gives "reporté au 3 mars", while "le 3 mars" would give "au le".
  reporteAu: (date: string) => `reporté au ${date}`,
  ouvre15: 'Ouvre 15 min avant',
  statuts: {
    scheduled: 'Programmé',
    waiting: 'En attente de confirmation',
    done: 'Effectué',
    reported: 'Reporté',
  },

  bandeauPret: {
    eleve: "C'est l'heure de votre cours !",
    professeur: "C'est l'heure de votre classe !",
  },
  bandeauAttente: {
    // The caller passes whole minutes, as a fraction would be printed too. With 5 it reads "Votre
    // cours commence dans 5 min"; once the hour has come, the words of bandeauPret fit instead of
    // "dans 0 min".
    eleve: (minutes: number) => `Votre cours commence dans ${minutes} min`,
    // The same countdown for a teacher, who reads "classe" where a student reads "cours". The keys
    // eleve and professeur match those of bandeauPret, so one role can pick from both.
    professeur: (minutes: number) => `Votre classe commence dans ${minutes} min`,
  },
  prochainCours: 'Prochain cours',
  rejoindreEleve: 'Rejoindre le cours',
  rejoindreProf: 'Entrer en classe',
  ouverture: 'Ouverture…',
  rejoindreEchec: "La salle n'a pas pu être ouverte. Réessayez.",
  rejoindreReseau: 'Pas de connexion au site. Vérifiez internet puis réessayez.',
  raisons: {
    forbidden: "Ce cours n'est pas le vôtre.",
    missing_auth: 'Session expirée, reconnecte-toi.',
    invalid_token: 'Session expirée, reconnecte-toi.',
    course_not_found: "Ce cours n'existe plus.",
    course_cancelled: 'Ce cours est annulé ou en pause.',
    course_incomplete: "Ce cours n'a pas d'élève ou de professeur enregistré.",
    date_invalide: 'La date de ce cours est vide ou illisible.',
    creneau_reserve: "Ce créneau est réservé, mais le cours n'est pas encore créé.",
    cours_reporte: 'Ce cours a été reporté.',
    hors_horaire: "La salle n'est ouverte qu'à l'heure du cours.",
    base_indisponible: "Le site n'arrive pas à lire sa base de données.",
    didazoz_non_configuree: "La salle de cours n'est pas configurée.",
  },

  suiviTitre: 'Suivi des cours',
  rienNote: "Rien n'a été noté.",
  // Worded for a real delay: 10 gives "avec 10 min de retard", but 0 would still say that the
  // teacher came late, so the caller has to leave the sentence out then.
  profEnRetard: (minutes: number) => `Le professeur est arrivé avec ${minutes} min de retard.`,
  cours: 'Cours',
  professeur: 'Professeur',
  nouveau: 'Nouveau',

  sixMois: '6 derniers mois',
  coursEffectues: 'cours effectués',
  absencesMot: 'absences',
  assiduite: 'assiduité',
  aucuneAbsence: 'Aucune absence sur cette période.',
  absenceNonJustifiee: 'Absence non justifiée',
  absenceJustifiee: 'Absence justifiée',
  // Here the article is "le", unlike "au" in reporteAu, but the same bare date fits both: "3 mars"
  // gives "rattrapé le 3 mars".
  rattrapeLe: (date: string) => `rattrapé le ${date}`,

  nonLuesSeules: 'Non lues seulement',
  toutAfficher: 'Tout afficher',
  toutLire: 'Tout marquer comme lu',
};

/**
 * The table is declared without "as const", so its texts count as plain strings here and another
 * language may put its own words under each key. With "as const" the type would demand the French
 * sentences themselves. A key added above becomes required in each table typed with TextesAppli,
 * and an entry that is a function must be one there too, though it may ignore its argument.
 */
export type TextesAppli = typeof fr;
