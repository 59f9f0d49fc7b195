type Values = unknown[]

export interface Logger {
  debug(...values: Values): void
  info(...values: Values): void
  warn(...values: Values): void
  error(...values: Values): void
}

/** Read at every call, so that the switch works without a reload. */
function isDebugging() {
  try {
    return globalThis.localStorage?.getItem('POKER_DEBUG') === '1'
  } catch {
    return false
  }
}

/** One logger a module; its tag opens each line. */
export function createLogger(tag: string): Logger {
  const prefix = `[${tag}]`
  return {
    debug: (...values) => isDebugging() && console.log(prefix, ...values),
    info: (...values) => isDebugging() && console.info(prefix, ...values),
    warn: (...values) => console.warn(prefix, ...values),
    error: (...values) => console.error(prefix, ...values),
  }
}
