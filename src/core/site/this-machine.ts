/** Whether a host or an address is the machine that asks. Clubs' sites on it are subdomains of `localhost`. */
export const isThisMachine = (host: string) =>
  /^((.+\.)?localhost|(::ffff:)?127\.0\.0\.1|\[?::1\]?)$/.test(host)
