/**
 * What somebody has chosen in this window, else the last choice on this device. So windows side by side don't change each
 * other's, and a new one begins where the last one was.
 */
export const findChoice = (key: string) => sessionStorage.getItem(key) ?? localStorage.getItem(key)

export function keepChoice(key: string, choice: string) {
  for (const store of [sessionStorage, localStorage]) store.setItem(key, choice)
}

export function forgetChoice(key: string) {
  for (const store of [sessionStorage, localStorage]) store.removeItem(key)
}
