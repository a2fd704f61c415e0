import { sharedChunks } from './shared-chunks.mjs'

/*
 * Which modules the build puts into one file. By itself the bundler would make a file for each combination of parts
 * that share modules: dozens, each named after one of its modules.
 */

/** What the page asks for when somebody opens a file (`loadAhead` in om/shell/items/type-modules.ts). */
const firstLoads = {
  docx: ['om/docx/module.ts', 'office/layout/viewer/document-entry.ts'],
  pptx: ['om/pptx/module.ts', 'office/presentation/viewer/presentation-entry.ts'],
  xlsx: ['om/xlsx/module.ts', 'sheet/grid/engine/sheet-engine.ts'],
  // What workbooks ask for after that. Some need filters or formulas to show their first sheet, others only later.
  filters: ['sheet/features/filters/filter-plugin.ts'],
  formulas: ['sheet/grid/engine/formulas.ts'],
  functions: ['sheet/formula/functions/language.ts'],
  gridTools: ['sheet/grid/grid-plugins.ts'],
  pdf: ['om/pdf/module.ts', 'om/pdf/document/open-document.ts'],
  markdown: ['om/markdown/module.ts'],
}

/** What it asks for later, or for some files only. */
const laterLoads = {
  scripts: ['common/text/characters/all-scripts.ts'],
  textPictures: ['om/markdown/rendering/text-pictures.ts'],
  charts: ['office/drawing/chart/node-charts.ts', 'office/drawing/chart/chart-library.ts'],
  documentHighlights: ['office/layout/viewer/highlights/document-highlights.ts'],
  slideHighlights: ['office/presentation/highlights/slide-highlights.ts'],
  // They follow the cells that they read, whether these are computed or not.
  sheetFollowers: [
    'sheet/features/conditional-formats/conditional-format-plugin.ts',
    'sheet/features/drawings/chart-expiry-drawing-plugin.ts',
    'sheet/features/validation/validation-plugin.ts',
  ],
  fileFunctions: ['sheet/formula/functions/files/file-language.ts'],
  sheetFeatures: [
    'sheet/grid/engine/fill-pivot-tables.ts',
    'sheet/grid/print/dom-printer.ts',
    'sheet/grid/print/pdf-printer.ts',
  ],
  controls: [
    'om/framework/bars/create-page-bar.tsx',
    'om/framework/password/password-dialog.tsx',
    'om/pdf/floating-bar.tsx',
    'om/shell/components/control-buttons.tsx',
    'om/shell/components/fallback-buttons.tsx',
    'om/shell/components/fallback-message.tsx',
    'om/shell/components/info-panel.tsx',
    'om/shell/components/toolbar/toolbar.tsx',
    'om/xlsx/floating-bar.tsx',
  ],
}

const ofDocuments = ['docx', 'documentHighlights']
const ofSlides = ['pptx', 'slideHighlights']
const ofFunctions = ['functions', 'fileFunctions']
const ofFormulas = ['formulas', 'gridTools', 'sheetFollowers', 'sheetFeatures', ...ofFunctions]
const ofLaterSheet = ['filters', ...ofFormulas]
const ofSheets = ['xlsx', ...ofLaterSheet]

/**
 * The rules of text beyond Latin letters. One short list of letters is not among them: the texts of all PDF files
 * need it, and would wait for the rest.
 */
const scripts = {
  name: 'scripts',
  test: /\/(?:common\/text\/characters(?!\/right-to-left-letters)|bidi-js|linebreak|unicode-trie)\//,
}

export const pageChunks = [
  // The page's own first script stays whole. The PDF library and the other pages aren't part of it.
  { name: 'viewer', tags: ['$initial'], test: /^(?!.*(?:pdfjs-dist|pdf-library|vite|\/pages)\/)/ },
  // There before the first file is opened.
  { name: 'items', test: /\/om\/(?:shell\/items\/|[a-z]+\/[a-z]+-item\.ts)/ },
  sharedChunks(firstLoads, laterLoads, {
    docx: ofDocuments,
    pptx: ofSlides,
    'document-engine': [...ofDocuments, ...ofSlides],
    'grid-tools': ['gridTools'],
    filters: ['filters'],
    // What formulas of files add to it comes with the first of them.
    'function-table': ofFunctions,
    // Workbooks that compute nothing have the grid's tools, drawings and rules without them.
    formulas: ['formulas', 'sheetFeatures', ...ofFunctions],
    'cell-followers': ['formulas', 'sheetFollowers', 'sheetFeatures', ...ofFunctions],
    'formula-syntax': ofLaterSheet,
    xlsx: ofSheets,
    // Of sheets and charts alone: no text or deck waits for them.
    numbers: [...ofSheets, 'charts'],
    'office-parts': [...ofDocuments, ...ofSlides, ...ofLaterSheet, 'charts'],
    office: [...ofDocuments, ...ofSlides, ...ofSheets, 'scripts', 'charts'],
    pdf: ['pdf'],
    markdown: ['markdown', 'textPictures'],
    framework: Object.keys({ ...firstLoads, ...laterLoads }),
  }),
  scripts,
  { name: 'charts', test: /\/office\/drawing\/chart\//, minShareCount: 2 },
  { name: 'sheet-parts', test: /\/sheet\//, minShareCount: 2 },
]

const readers = {
  docx: ['converter/docx/convert-docx.ts'],
  pptx: ['converter/pptx/convert-pptx.ts'],
  xlsx: ['converter/xlsx/convert-xlsx.ts'],
}

/** What turns files of other formats into modern ones, which a reader then takes. */
const openers = {
  older: ['doc/open-doc.ts', 'ppt/open-ppt.ts', 'rtf/open-rtf.ts', 'xls/open-xls.ts'].map(
    file => `converter/${file}`,
  ),
  open: ['converter/odf/open-odf.ts'],
}

/** Of the worker that reads office files. */
export const workerChunks = [
  // The first script stays alone, as nothing may import it (tools/lone-first-scripts.mjs).
  { name: 'worker-parts', tags: ['$initial'], test: /^(?!.*\/converter\/worker\.ts)/ },
  sharedChunks(readers, openers, {
    docx: ['docx'],
    pptx: ['pptx'],
    xlsx: ['xlsx'],
    // Formulas and formats of cells: no text or deck of the modern formats waits for them.
    workbooks: ['xlsx', ...Object.keys(openers)],
    // There before the first file is opened. No opener has to wait for the reader of another kind.
    drawing: Object.keys({ ...readers, ...openers }),
  }),
  scripts,
  // Character sets other than Unicode: of plain texts, tables of text, web pages and older files
  { name: 'charsets', test: /\/common\/charset/ },
  // Web pages may be files of their own, or parts of a document.
  {
    name: 'web-pages',
    test: /\/converter\/(?:docx\/embedded|text)\//,
    minShareCount: 2,
    includeDependenciesRecursively: false,
  },
  // A file for each small thing that openers share would be asked for in turn, one after the other.
  { name: 'openers', test: /\/converter\/(?!odf\/)/, minShareCount: 2 },
]
