/**
 * The widths at which pages change. Styles name them as `@media (--phone)`, components ask `useScreen('phone')`,
 * and the kit's own breakpoints are the same ones.
 */
export const screens = {
  phone: '(max-width: 39.99em)',
  /** A phone whose page is enlarged, or whose fonts are: words need whole lines. */
  narrow: '(max-width: 22em)',
  /** From a tablet on: whatever is no phone. */
  tablet: '(min-width: 40em)',
  /** A sidebar has room beside the page. */
  desktop: '(min-width: 64em)',
  /** Two panels have room beside each other. */
  wide: '(min-width: 80em)',
  /** A phone that lies on its side. */
  sideways: '(orientation: landscape) and (min-width: 30em) and (max-height: 31em)',
  /** A phone whose keyboard takes the other half, or one that lies on its side. */
  typing: '(max-height: 25em)',
  /** A small phone that lies on its side, or any screen that is enlarged fourfold. */
  low: '(max-height: 20em)',
}

export type Screen = keyof typeof screens
