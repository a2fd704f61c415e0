import { type Component, defineAsyncComponent, defineComponent } from 'vue'
import { loadPatiently } from '#common/waiting/load-patiently.ts'
import type { SpareTime } from '../spare-time.ts'
import { extensionOfName, itemTypeOfExtension } from '../types/file-types.ts'
import { ItemType } from '../types/item-type.ts'
import type { ViewContext } from '../viewer/view-context.ts'
import type { ItemClass } from './item-class.ts'
import { shareLoad } from './share-load.ts'
import type { ViewHandler, ViewHandlerClass } from './view-handler.ts'

/** What the module of a file type exports. The shell knows a type by this alone. */
export interface TypeModule {
  readonly Item: ItemClass
  readonly ViewHandler: ViewHandlerClass
  /** draws the item; mounted on the type's first use and kept */
  readonly ItemView?: Component
  readonly FloatingBar?: Component
  readonly SearchBar?: Component
}

type ModuleLoader = () => Promise<TypeModule>

/** What the files of a type need of the viewer. Each part is loaded once. */
interface TypeParts {
  readonly module: ModuleLoader
  /** Small, and there before the first file is opened. Without it the class comes with the module. */
  readonly itemClass?: () => Promise<ItemClass>
  /** Draws the files. The module would ask for it, but only once it runs itself. */
  readonly engine?: () => Promise<unknown>
  /** Goes through showing a file before there is one. */
  readonly rehearse?: (spare: SpareTime) => Promise<void>
}

export const loadUnsupportModule: ModuleLoader = () => import('#om/unsupported/module.ts')

async function rehearseDocument(kind: 'docx' | 'pptx', spare: SpareTime): Promise<void> {
  const engine = await import('#om/office/document-view/rehearse-document.ts')
  await engine.rehearseDocument(kind, spare)
}

/** A type without an entry here is served by the unsupported module. */
const typeParts = new Map<ItemType, TypeParts>([
  [ItemType.FOLDER, { module: () => import('#om/folder/module.ts') }],
])

// Build switches are constants: a type that is switched off isn't even built.
if (!import.meta.env.DISABLE_PDF) {
  typeParts.set(ItemType.PDF, {
    module: () => import('#om/pdf/module.ts'),
    itemClass: async () => (await import('#om/pdf/pdf-item.ts')).PdfItem,
    engine: () => import('#om/pdf/document/open-document.ts'),
    // Only its worker has to start.
    rehearse: async () => (await loadItemClass(ItemType.PDF)).prepare?.('pdf'),
  })
}
if (!import.meta.env.DISABLE_MARKDOWN) {
  typeParts.set(ItemType.MARKDOWN, {
    module: () => import('#om/markdown/module.ts'),
    itemClass: async () => (await import('#om/markdown/markdown-item.ts')).MarkdownItem,
  })
}
if (!import.meta.env.DISABLE_MSOFFICE) {
  typeParts.set(ItemType.DOCX, {
    module: () => import('#om/docx/module.ts'),
    itemClass: async () => (await import('#om/docx/docx-item.ts')).DocxItem,
    engine: () => import('#office/layout/viewer/document-entry.ts'),
    rehearse: spare => rehearseDocument('docx', spare),
  })
  typeParts.set(ItemType.PPTX, {
    module: () => import('#om/pptx/module.ts'),
    itemClass: async () => (await import('#om/pptx/pptx-item.ts')).PptxItem,
    engine: () => import('#office/presentation/viewer/presentation-entry.ts'),
    rehearse: spare => rehearseDocument('pptx', spare),
  })
  typeParts.set(ItemType.XLSX, {
    module: () => import('#om/xlsx/module.ts'),
    itemClass: async () => (await import('#om/xlsx/xlsx-item.ts')).XlsxItem,
    engine: () => import('#sheet/grid/engine/sheet-engine.ts'),
    rehearse: async spare => {
      const { rehearseWorkbook } = await import('#om/xlsx/rehearse-workbook.ts')
      await rehearseWorkbook(spare)
    },
  })
}

/** Has the item classes load, so that a file is asked for at once when somebody opens it. */
export function loadItemClasses(): void {
  for (const [type, { itemClass }] of typeParts) {
    if (!itemClass) continue
    loadItemClass(type).catch(() => {
      // Opening a file loads it again, and tells of a failure.
    })
  }
}

/** Has the worker for office files start, with what its readers share. */
export async function startOfficeReader(): Promise<void> {
  const Item = await typeParts.get(ItemType.DOCX)?.itemClass?.()
  Item?.prepare?.('')
}

/** Goes through showing a file of each type, the quickest types first, as they are listed above. Folders need none of it. */
export async function rehearse(spare: SpareTime): Promise<void> {
  for (const [type, parts] of typeParts) {
    if (!parts.itemClass || !(await spare.rest())) continue
    await Promise.all([loadTypeModule(type), parts.engine?.(), parts.rehearse?.(spare)])
  }
}

/**
 * Asks for all that showing a file of this name takes, side by side. A name that lies costs some time
 * and no more: whoever needs a part asks for it again, and hears of a failure.
 */
export async function loadAhead(name: string, size: number): Promise<void> {
  const extension = extensionOfName(name)
  const type = itemTypeOfExtension(extension)
  const Item = await loadItemClass(type)
  const hasPreview = Item.canPreview?.(extension, size) ?? false
  // First, because a worker takes longest to start.
  if (hasPreview) Item.prepare?.(extension)
  await Promise.all([loadTypeModule(type), hasPreview && typeParts.get(type)?.engine?.()])
  for (const [other, itemClass] of itemClasses) if (other !== type) (await itemClass).release?.()
}

export function loadTypeModule(type: ItemType): Promise<TypeModule> {
  const load = typeParts.get(type)?.module ?? loadUnsupportModule
  return loadPatiently(load)
}

/** Kept, because browsers take a while even to find a module again that they have. */
const itemClasses = new Map<ItemType, Promise<ItemClass>>()

export function loadItemClass(type: ItemType): Promise<ItemClass> {
  return shareLoad(itemClasses, type, async () => {
    const loadAlone = typeParts.get(type)?.itemClass
    return loadAlone ? loadPatiently(loadAlone) : (await loadTypeModule(type)).Item
  })
}

export async function loadViewHandlerClass(type: ItemType): Promise<ViewHandlerClass> {
  return (await loadTypeModule(type)).ViewHandler
}

export async function createViewHandler(type: ItemType, view: ViewContext): Promise<ViewHandler> {
  const Handler = await loadViewHandlerClass(type)
  return new Handler(view)
}

export function loadItemView(type: ItemType): Component {
  return loadMember(type, 'ItemView')
}

export function loadFloatingBar(type: ItemType): Component {
  return loadMember(type, 'FloatingBar')
}

export function loadSearchBar(type: ItemType): Component {
  return loadMember(type, 'SearchBar')
}

const EmptyMember = defineComponent({ name: 'EmptyMember', render: () => null })

/** A component that loads when it is first drawn, and draws nothing where its module has none. */
function loadMember(type: ItemType, member: 'ItemView' | 'FloatingBar' | 'SearchBar'): Component {
  return defineAsyncComponent(async () => (await loadTypeModule(type))[member] ?? EmptyMember)
}
