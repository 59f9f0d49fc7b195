import { createHash } from 'node:crypto'
import { readdir, readFile, rename, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { brotliCompress } from 'node:zlib'
import { DEFAULT_THEME, MantineProvider } from '@mantine/core'
import react from '@vitejs/plugin-react'
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { build, defineConfig, normalizePath, type Plugin } from 'vite'
import { chunks, partNames } from './chunks.ts'
import { BROWSERS } from './src/app/browsers.ts'
import { screens } from './src/ui/theme/screens.ts'
import { cssVariables, theme } from './src/ui/theme/theme.ts'

const target = Object.entries(BROWSERS).map(([name, version]) => name + version)

/** Puts the widths of `screens.ts` into `@media (--phone)`. */
const namedScreens = {
  postcssPlugin: 'named-screens',
  AtRule: {
    media(rule: { params: string }) {
      const params = rule.params.replace(/\(--(\w+)\)/g, (_, name) => {
        if (name in screens) return screens[name as keyof typeof screens]
        throw new Error(`No such screen: ${name}`)
      })
      if (params !== rule.params) rule.params = params
    },
  },
}

/** Whatever sticks to an edge or scrolls, the kit's pieces too, does so where `base.css` and `print.css` allow it. */
const stickingAndScrolling = {
  postcssPlugin: 'sticking-and-scrolling',
  // At the end it also sees what a file is composed of.
  OnceExit(styles: { walkDecls(name: RegExp, change: (declaration: { value: string }) => void): void }) {
    styles.walkDecls(/^(position|overflow(-[xy])?)$/, (declaration) => {
      if (declaration.value === 'sticky') declaration.value = 'var(--sticky)'
      if (/^(auto|scroll)$/.test(declaration.value))
        declaration.value = `var(--scrolling, ${declaration.value})`
    })
  },
}

/** In the place of the kit's own colours and measures come the theme's, so that no device has to work them out. */
const themeStyles = {
  name: 'theme-styles',
  load: {
    filter: { id: /@mantine\/core\/styles\/default-css-variables\.css$/ },
    handler() {
      const kit = createElement(MantineProvider, {
        theme,
        cssVariablesResolver: cssVariables,
        deduplicateCssVariables: false,
      })
      const styles = renderToStaticMarkup(kit).matchAll(/<style[^>]*>(.*?)<\/style>/gs)
      return Array.from(styles, ([, text]) => text).join('\n')
    },
  },
}

const { red, indigo, teal, lime, dark, ...usedColors } = DEFAULT_THEME.colors

/**
 * What the kit brings to each first visit and nobody here uses: 4 KB. The first would work out the colours that come as styles,
 * the last three let a page reach its forms by name, edit lists in them and be told of each letter.
 */
const WITHOUT = {
  '/MantineCssVariables/MantineCssVariables.mjs': 'export const MantineCssVariables = () => null',
  '/MantineProvider/default-colors.mjs': `export const DEFAULT_COLORS = ${JSON.stringify(usedColors)}`,
  '/ActionIconGroup/ActionIconGroup.mjs': 'export const ActionIconGroup = null',
  '/ActionIconGroupSection/ActionIconGroupSection.mjs': 'export const ActionIconGroupSection = null',
  '/ButtonGroupSection/ButtonGroupSection.mjs': 'export const ButtonGroupSection = null',
  '/form/esm/actions/actions.mjs': 'export const useFormActions = () => {}, createFormActions = () => {}',
  '/form/esm/hooks/use-form-list/use-form-list.mjs': 'export const useFormList = () => ({})',
  '/form/esm/hooks/use-form-watch/use-form-watch.mjs':
    'export const useFormWatch = () => ({ getFieldSubscribers: () => [], notifyWatchSubscribers() {} })',
}
const lighterKit = {
  name: 'lighter-kit',
  load: {
    filter: { id: /@mantine\/(core|form)\/esm\// },
    handler: (id: string) => Object.entries(WITHOUT).find(([piece]) => id.endsWith(piece))?.[1],
  },
}

/** Each piece of the kit names its styles in such a file. */
const STYLE_NAMES = '.module.css.mjs'

/** It brings them along, so that a page loads those of the pieces that it shows. */
const kitStyles = {
  name: 'kit-styles',
  transform: {
    filter: { id: /@mantine\/.*\.module\.css\.mjs$/ },
    handler(code: string, id: string) {
      const [, part, piece] = /@mantine\/(\w+)\/.*?(\w+)\.module/.exec(id) ?? []
      const styles = part === 'core' ? `core/styles/${piece}.css` : `${part}/styles.css`
      return { code: `import '@mantine/${styles}'\n${code}`, map: null }
    },
  },
}

/** What writes PDFs would bring them along, 360 KB, to draw whole pages and vector pictures. Nobody does that here. */
const UNUSED = ['html2canvas', 'canvg']

/** A name that nothing has any more would be missed by nobody: pages would only grow heavier. */
const renamedParts: Plugin = {
  name: 'renamed-parts',
  apply: 'build',
  generateBundle() {
    const files = [...this.getModuleIds()]
    const gone = [...partNames, ...UNUSED, STYLE_NAMES].filter(
      (name) => !files.some((file) => file.includes(name)),
    )
    if (gone.length)
      this.error(
        `chunks.ts or vite.config.ts names what is no longer part of the application: ${gone.join(', ')}. ` +
          'Write its new name there, or delete the line if nothing has taken its place.',
      )
  },
}

/** Beside each file its compressed copy, which the server sends: made once, so it may take its time. */
const compressedCopies: Plugin = {
  name: 'compressed-copies',
  apply: 'build',
  async writeBundle({ dir = '' }, bundle) {
    const files = Object.values(bundle).filter(({ fileName }) => /\.(js|css)$/.test(fileName))
    await Promise.all(
      files.map(async (file) => {
        const content = file.type === 'chunk' ? file.code : file.source
        const copy = join(dir, `${file.fileName}.br`)
        // A running server may read at any moment, and keeps what it has read.
        await writeFile(`${copy}.part`, await promisify(brotliCompress)(content))
        await rename(`${copy}.part`, copy)
      }),
    )
  },
}

/** What a device keeps of the application, to open it without a connection. */
const KEPT = /^(index\.html|built\/(.+\.(js|css|woff2)|brennick-.+\.png)|(pwa-|assets\/).+\.png)$/

/** The worker that keeps it is told which files there are: once all of them have been written. */
const serviceWorker: Plugin = {
  name: 'service-worker',
  apply: 'build',
  async writeBundle({ dir = '' }) {
    const paths = (await readdir(dir, { recursive: true }))
      .map(normalizePath)
      .filter((path) => KEPT.test(path))
    const files = paths.sort().map(async (path) => {
      // The names of built files change with their content.
      if (path.startsWith('built/')) return `/${path}`
      const content = await readFile(join(dir, path))
      return `/${path}?${createHash('md5').update(content).digest('hex')}`
    })
    await build({
      configFile: false,
      publicDir: false,
      logLevel: 'warn',
      define: { FILES: JSON.stringify(await Promise.all(files)) },
      build: {
        target,
        outDir: dir,
        emptyOutDir: false,
        rolldownOptions: {
          input: 'src/offline/service-worker.ts',
          output: { format: 'iife', entryFileNames: '[name].js' },
        },
      },
    })
  },
}

/** After which the bundler calls the start, though a build is to be the same wherever it is made. */
const folder = basename(fileURLToPath(new URL('.', import.meta.url)))

const pathOf = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export default defineConfig({
  plugins: [react(), themeStyles, lighterKit, kitStyles, renamedParts, compressedCopies, serviceWorker],
  optimizeDeps: { rolldownOptions: { plugins: [kitStyles] } },
  css: { postcss: { plugins: [namedScreens, stickingAndScrolling] } },
  resolve: {
    alias: {
      '@': pathOf('./src'),
      // By itself it brings the build that warns its developers.
      'react-router': pathOf('./node_modules/react-router/dist/production/index.mjs'),
    },
  },
  // Apart from `public/assets`, whose names stay when a picture changes.
  build: {
    target,
    manifest: true,
    assetsDir: 'built',
    chunkSizeWarningLimit: 700,
    rolldownOptions: {
      external: UNUSED,
      preserveEntrySignatures: false,
      // It warns of rings within other people's packages.
      checks: { ineffectiveChunkOptimization: false },
      output: {
        // A small part comes within each file that needs it, and still runs only once. In files of their own they would make a
        // first visit 11 KB heavier, in 38 more files.
        codeSplitting: { groups: chunks, inlineChunks: { maxSize: 12_000 } },
        // The bundler names a part of a group after all that need it.
        chunkFileNames: ({ name }) =>
          `built/${name === folder ? 'start' : name.replace(/~.*/, '')}-[hash].js`,
        assetFileNames: ({ names: [name] }) =>
          `built/${name === `${folder}.css` ? 'start' : '[name]'}-[hash][extname]`,
      },
    },
  },
})
