/** The club that was last open here: an installed app goes on with it. */
export const LAST_CLUB = 'last_club_id'
