const OFF = ['off', 'false', '0', 'no']

/** Whether this is a system for trying things out; with real clubs `DEMO` is off. */
export const isDemo = () => !OFF.includes((process.env.DEMO ?? '').trim().toLowerCase())
