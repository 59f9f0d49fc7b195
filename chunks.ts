import type { Rolldown } from 'vite'

/**
 * What goes into one file, by a piece of its address. A part belongs to the first group that names it, together with what it
 * imports, so that visitors load nothing that only dialogs or staff need. Each group says what it saves at a first visit: build
 * without it, and `npm run bench` tells whether that is still true.
 */
const PARTS = {
  /** What nearly every page shows. Saves visitors 30 KB. */
  page: [
    '/core/reading/use-live-query.ts',
    '/core/shell/SiteBrand.tsx',
    '/core/shell/notices/CookieNotice.tsx',
    '/core/writing/use-write.ts',
    '/club/ClubMark.tsx',
    '/ui/surfaces/PressArea.tsx',
    '/ui/surfaces/SectionHeading.tsx',
    '/components/Anchor/',
    '/components/Badge/',
    '/components/Group/',
    '/components/Stack/',
    '/color-functions/lighten/',
    '/use-merged-ref/',
    '/use-window-event/',
  ],
  /** What is typed into, and searches a list. Saves visitors 27 KB. */
  inputs: [
    '/lists/SearchField.tsx',
    '/site/filter-in-address.ts',
    '/components/Input/',
    '/components/InputBase/',
    '/components/TextInput/',
  ],
  /** Small things that both forms and dialogs are made of. Saves visitors 12 KB. */
  controls: [
    '@mantine/core/esm/core/',
    '/utils/InputsGroupFieldset/',
    '/components/VisuallyHidden/',
    '/use-uncontrolled/',
  ],
  /** Small things of which forms, dialogs and menus are made, where one chooses. Saves visitors of a club's site 3 KB. */
  choices: [
    '/utils/InlineInput/',
    '/components/Progress/',
    '/CheckIcon.mjs',
    '/AccordionChevron.mjs',
    '/ComboboxChevron.mjs',
    '/get-parsed-combobox-data/',
    '/tslib/',
  ],
  /** Half as heavy as all the rest of a page: whatever needs them is fetched when it is opened. Saves staff 8 KB and 14 files. */
  dialogs: [
    '/@floating-ui/',
    '/components/Combobox/',
    '/components/Drawer/',
    '/components/Menu/',
    '/components/Modal/',
    '/components/Popover/',
    '/components/ScrollArea/',
    '/components/Select/',
    '/components/Tooltip/',
  ],
  /** Small things that lists of people and tournaments show. Saves a director's panel ten files, and a slow phone 0.2 s there. */
  pieces: [
    '/figures/Figures.tsx',
    '/inputs/Choices.tsx',
    '/lists/RowList.tsx',
    '/player/PlayerAvatar.tsx',
    '/surfaces/Card.tsx',
    '/record/money.ts',
    '/levels/levels.ts',
    '/seats/seats.ts',
  ],
}

export const partNames = Object.values(PARTS).flat()

export const chunks: Rolldown.CodeSplittingGroup[] = [
  // With what every page begins. Saves visitors 8 KB.
  { name: 'start', tags: ['$initial'], priority: 9 },
  ...Object.entries(PARTS).map(([name, parts], place) => ({
    name,
    test: (file: string) => parts.some((part) => file.includes(part)),
    minShareCount: 2,
    priority: 8 - place,
  })),
]
