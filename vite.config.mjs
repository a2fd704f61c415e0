import { basename, dirname, resolve } from 'node:path'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { pageChunks, workerChunks } from './tools/build-chunks.mjs'
import { chromiumPath, quietChromiumFlags } from './tools/chromium.mjs'
import { helpPages } from './tools/help-pages.mjs'
import { keepModules } from './tools/keep-modules.mjs'
import { loneFirstScripts } from './tools/lone-first-scripts.mjs'
import { oldestBrowsers } from './tools/oldest-browsers.mjs'
import { pdfAssets } from './tools/pdf-assets.mjs'
import { stylesBelowPage } from './tools/styles-below-page.mjs'
import { findTestFontsAlone } from './tools/test-fonts.mjs'
import { trimPdfLibrary } from './tools/trim-pdf-library.mjs'

const page = path => resolve(import.meta.dirname, path)

const testFontsAlone = findTestFontsAlone()

/** ms that a test waits for a state */
const patience = 60_000

// All packages that the viewer loads: bundled in the middle of a test run, one would reload the page and fail the test there.
// So tests look for no others. One that is missing here comes file by file, and fails if it has no ES modules.
const bundledDependencies = [
  '@cantoo/pdf-lib',
  '@noble/ciphers/aes.js',
  '@noble/hashes/argon2.js',
  '@noble/hashes/legacy.js',
  '@noble/hashes/pbkdf2.js',
  '@noble/hashes/sha2.js',
  '@noble/hashes/utils.js',
  '@use-gesture/vanilla',
  'async-validator',
  'autosize',
  'bidi-js',
  'browserkeymap',
  'colord',
  'colord/plugins/hwb',
  'colord/plugins/names',
  'date-fns',
  'dompurify',
  'echarts',
  'echarts/charts',
  'echarts/components',
  'echarts/core',
  'echarts/features',
  'echarts/renderers',
  'es-toolkit',
  'fflate',
  'htmlparser2',
  'jstat',
  'linebreak',
  'marked',
  'mitt',
  'pinia',
  'scroll-into-view-if-needed',
  'utif2',
  'vue',
  'vue/jsx-dev-runtime',
  'vue/jsx-runtime',
]

/** One character beyond Latin has browsers keep, and read, a whole script in twice the bytes. */
const charset = 'ascii'

/** Every file type has a module.ts. */
function chunkName({ name, facadeModuleId }) {
  return name === 'module' && facadeModuleId ? `${basename(dirname(facadeModuleId))}-view` : name
}

const pathsOfTests = files => files.map(path => `${path}.test.{ts,tsx}`)

// Loading modules takes most of a test file's time, so those of a folder share pages: they leave nothing behind there.
const foldersWithSharedPages = ['common', 'converter', 'kit', 'office', 'om', 'sheet']

/** Their pages are their own, by what they test. */
const testsOnNewPages = [
  // modules or tables that are replaced, or load for the first time
  'common/fonts/drawn-font',
  'common/fonts/other-letters',
  'converter/fonts/rare-figures',
  'kit/core/console',
  'kit/plugins',
  'office/editing/steps/mapped-steps',
  'office/layout/viewer/loaded-modules',
  'om/framework/password/missing-dialog',
  'om/markdown/rendering/render-text',
  'om/shell/entry',
  'om/shell/input/control-toggle',
  'om/strings/lookup',
  'om/strings/unknown-language',
  // the gesture library looks for a touch screen only when it loads
  'om/framework/components/page-component',
  'om/framework/input/pinch',
  // a view of their own: the viewer keeps the first one of a page for life
  'om/docx/docx-view',
  'om/markdown/item-view',
  'om/pptx/pptx-view',
  'om/shell/components/**/*',
  'om/shell/viewer/viewer',
  'om/xlsx/xlsx-view',
  // functions that old web views lack
  'common/pdf-library/newer-functions',
  // a whole page
  'office/demo/demo',
  'sheet/editing/demo/demo',
]

export default defineConfig({
  base: './',
  // DISABLE_MARKDOWN, DISABLE_MSOFFICE and DISABLE_PDF leave a file type out of the build.
  envPrefix: ['VITE_', 'DISABLE_'],
  plugins: [pdfAssets(), trimPdfLibrary(), helpPages(), keepModules(), stylesBelowPage()],
  oxc: { jsx: { runtime: 'automatic', importSource: 'vue' } },
  // The framework's own build switches; its warning asks for them to be set by the bundler.
  define: {
    __VUE_OPTIONS_API__: true,
    __VUE_PROD_DEVTOOLS__: false,
    __VUE_PROD_HYDRATION_MISMATCH_DETAILS__: false,
  },
  optimizeDeps: {
    include: bundledDependencies,
    exclude: ['pdfjs-dist'],
    noDiscovery: Boolean(process.env.VITEST),
  },
  // A worker of one file would carry every reader; as modules, each loads with its first file.
  worker: {
    format: 'es',
    plugins: () => [trimPdfLibrary(), loneFirstScripts()],
    rollupOptions: { output: { charset, codeSplitting: { groups: workerChunks } } },
  },
  build: {
    target: oldestBrowsers,
    // Small pictures stay files of their own: inlined, they would all load with the entry.
    assetsInlineLimit: 0,
    // kB. The library for charts is this large, and loads with the first one.
    chunkSizeWarningLimit: 600,
    rollupOptions: {
      input: {
        viewer: page('index.html'),
        signInResult: page('pages/browser/index.html'),
        pdfPreview: page('pages/pdf/index.html'),
      },
      output: {
        charset,
        codeSplitting: { groups: pageChunks },
        chunkFileNames: chunk => `assets/${chunkName(chunk)}-[hash].js`,
      },
    },
  },
  test: {
    projects: [
      {
        extends: true,
        test: {
          name: 'shared pages',
          isolate: false,
          include: [],
          exclude: pathsOfTests(testsOnNewPages),
          benchmark: { include: [] },
          // One server for them all, which transforms each module once: a run waits for that at first.
          browser: {
            instances: foldersWithSharedPages.map(folder => ({
              browser: 'chromium',
              name: folder,
              include: pathsOfTests([`${folder}/**/*`]),
            })),
          },
        },
      },
      {
        extends: true,
        test: {
          name: 'new pages',
          include: pathsOfTests([
            `!(${foldersWithSharedPages.join('|')})/**/*`,
            ...testsOnNewPages,
          ]),
          benchmark: { include: ['**/*.bench.{ts,tsx}'] },
          browser: { instances: [{ browser: 'chromium' }] },
        },
      },
    ],
    exclude: ['node_modules/**', 'dist/**'],
    // pages of each browser, all at once: more of them only wait for each other
    maxWorkers: 3,
    // A test waits for a state and never for a time, so these limits end only what hangs, on busy machines too.
    testTimeout: 5 * patience,
    hookTimeout: 5 * patience,
    expect: { poll: { timeout: patience } },
    provide: { patience, hasTestFonts: testFontsAlone !== undefined },
    setupFiles: ['common/testing/each-file.ts'],
    browser: {
      enabled: true,
      // All dependencies are bundled before the first page can load.
      connectTimeout: 5 * patience,
      headless: true,
      screenshotFailures: false,
      viewport: { width: 1000, height: 800 },
      provider: playwright({
        launchOptions: {
          executablePath: chromiumPath(),
          args: quietChromiumFlags,
          env: { ...process.env, ...(testFontsAlone && { FONTCONFIG_FILE: testFontsAlone }) },
        },
      }),
    },
  },
})
