type Texts = Record<string, string>

/** Keeps texts like the browser's own storage, but only for as long as the page is open. */
const METHODS = {
  getItem(this: Texts, key: string) {
    return Object.hasOwn(this, key) ? this[key] : null
  },
  setItem(this: Texts, key: string, text: string) {
    this[key] = String(text)
  },
  removeItem(this: Texts, key: string) {
    delete this[key]
  },
}

/** A browser that lets no site keep anything refuses even a look at its storage, and the page would end there. */
export function provideStorage() {
  for (const name of ['localStorage', 'sessionStorage'] as const) {
    try {
      window[name].getItem('')
    } catch {
      Object.defineProperty(window, name, { value: Object.create(METHODS) })
    }
  }
}

/** Whether what is stored is still there when the page is opened anew. */
export const isStorageLasting = () => localStorage instanceof Storage
