/** The package's types know it as a whole only. The map takes the parts that it needs, which weigh a third less. */
declare module 'leaflet/src/*' {
  import { Control } from 'leaflet'

  export * from 'leaflet'
  export const Attribution: typeof Control.Attribution
}
