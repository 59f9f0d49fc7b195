/** Accounts and players without an email have an invented one, which ends in `.invalid`. */
export const emailOf = ({ email }: { email: string | null }) => (email?.endsWith('.invalid') ? null : email)
