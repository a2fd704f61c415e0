import { type Component, defineAsyncComponent, defineComponent } from 'vue'
import type { KeyMap } from '#common/key-map.ts'
import { startFirstWorker } from '#om/pdf/document/workers.ts'
import type { ViewSize } from '../stores/view.ts'
import type { ExternalOpener } from '../types/item-config.ts'
import { ItemType } from '../types/item-type.ts'
import type { ViewContext } from '../viewer/view-context.ts'
import type { BaseItem, ItemClass } from './base-item.ts'

/** What the module of a file type exports. The shell knows a type by this alone. */
export interface TypeModule {
  readonly Item: ItemClass
  readonly ViewHandler: ViewHandlerClass
  /** draws the item; mounted on the type's first use and kept */
  readonly ItemView?: Component
  readonly FloatingBar?: Component
  readonly SearchBar?: Component
}

export interface ViewHandlerClass {
  new (view: ViewContext): ViewHandler
  readonly itemType: ItemType
}

/** Shows the items of one type, one at a time, and carries out what the user asks of them. */
export interface ViewHandler {
  activate(item: BaseItem): void
  deactivate(): void
  getActiveItem(): BaseItem | null
  getHotkeyMap(): KeyMap
  getKeyUpMap(): KeyMap
  onResize(size: ViewSize, oldSize: ViewSize): void
  print(): Promise<boolean>
  download(): Promise<boolean>
  share(): Promise<boolean>
  edit(): Promise<boolean>
  openTab(): Promise<boolean>
  execCustomAction(name: string): Promise<boolean>
  openExternal(opener: ExternalOpener): Promise<boolean>
  updateInfo(): Promise<boolean>
  search(query?: string): unknown
  searchPrev(): unknown
  searchNext(): unknown
}

type ModuleLoader = () => Promise<TypeModule>

export const loadUnsupportModule: ModuleLoader = () => import('#om/unsupported/module.ts')

/**
 * The item classes that load before their large modules: a file is then on its way while its module
 * still loads.
 */
const itemClasses = new Map<ItemType, () => Promise<ItemClass>>()

/** The modules by type. A type without a line here is served by the unsupported module. */
const typeModules = new Map<ItemType, ModuleLoader>([
  [ItemType.FOLDER, () => import('#om/folder/module.ts')],
])

// Build switches are constants: a type that is switched off isn't even built.
if (!import.meta.env.DISABLE_MSOFFICE) {
  const startWorker = async () => (await import('#om/office/worker-client.ts')).officeWorker.start()
  itemClasses.set(ItemType.DOCX, async () => {
    const [{ DocxItem }] = await Promise.all([import('#om/office/docx-item.ts'), startWorker()])
    return DocxItem
  })
  itemClasses.set(ItemType.PPTX, async () => {
    const [{ PptxItem }] = await Promise.all([import('#om/office/pptx-item.ts'), startWorker()])
    return PptxItem
  })
  itemClasses.set(ItemType.XLSX, async () => {
    const [{ XlsxItem }] = await Promise.all([import('#om/office/xlsx-item.ts'), startWorker()])
    return XlsxItem
  })
  typeModules.set(ItemType.DOCX, () => import('#om/docx/module.ts'))
  typeModules.set(ItemType.PPTX, () => import('#om/pptx/module.ts'))
  typeModules.set(ItemType.XLSX, () => import('#om/xlsx/module.ts'))
}
if (!import.meta.env.DISABLE_MARKDOWN) {
  itemClasses.set(
    ItemType.MARKDOWN,
    async () => (await import('#om/markdown/markdown-item.ts')).MarkdownItem,
  )
  typeModules.set(ItemType.MARKDOWN, () => import('#om/markdown/module.ts'))
}
if (!import.meta.env.DISABLE_PDF) {
  itemClasses.set(ItemType.PDF, async () => {
    startFirstWorker()
    return (await import('#om/pdf/pdf-item.ts')).PdfItem
  })
  typeModules.set(ItemType.PDF, () => import('#om/pdf/module.ts'))
}

export function loadTypeModule(type: ItemType): Promise<TypeModule> {
  const load = typeModules.get(type) ?? loadUnsupportModule
  return load()
}

export async function loadItemClass(type: ItemType): Promise<ItemClass> {
  const loadAlone = itemClasses.get(type)
  return loadAlone ? loadAlone() : (await loadTypeModule(type)).Item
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
