import { createContext, type Dispatch, type SetStateAction, use, useEffect } from 'react'

/** Takes how many things are still on their way into a form. */
export const ArrivingContext = createContext<Dispatch<SetStateAction<number>>>(() => {})

/** For a field whose value comes later than it was chosen, such as a picture's address: meanwhile its form can't be sent. */
export function useArriving(isArriving: boolean) {
  const count = use(ArrivingContext)
  useEffect(() => {
    if (!isArriving) return
    count((others) => others + 1)
    return () => count((others) => others - 1)
  }, [isArriving, count])
}
