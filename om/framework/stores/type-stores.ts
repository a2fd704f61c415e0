import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { Deferred } from '#common/waiting/deferred.ts'
import '#om/shell/stores/pinia.ts'
import type { PageComponent } from '../components/page-component.ts'
import type { ViewComponent } from '../components/view-component.ts'
import type { ZoomConfig } from './zoom-steps.ts'
import { createZoomableStore, type ZoomableStore } from './zoomable-store.ts'

/** Where a type's handler, item view and floating bar find the component that draws the type. */
export interface ComponentStore<Component extends ViewComponent = ViewComponent> {
  readonly component: Component | null
  setView(component: Component): void
  /** Fulfilled by the first `setView`, for good. */
  ensureComponent(): Promise<Component>
}

export interface PageStore {
  readonly currentPage: number
  /** 0 while nobody knows */
  readonly totalPage: number
  /** The display button offers to fit the page, not to reset the zoom. */
  readonly displayFit: boolean
  setDisplayFit(displayFit: boolean): void
  setPage(current: number, total: number): void
  refreshByComponent(component: PageComponent): void
}

/** The stores that all items of one type share. Each is made when it is first used. */
export interface TypeStores<Component extends ViewComponent = ViewComponent> {
  readonly useComponentStore: () => ComponentStore<Component>
  readonly useZoomableStore: () => ZoomableStore
  /** for paged types only */
  readonly usePageStore: () => PageStore
}

export function createTypeStores<Component extends ViewComponent>(
  typeKey: string,
  zoomConfig: ZoomConfig,
): TypeStores<Component> {
  return {
    useComponentStore: createComponentStore<Component>(typeKey),
    useZoomableStore: createZoomableStore(typeKey, zoomConfig),
    usePageStore: createPageStore(typeKey),
  }
}

function createComponentStore<Component extends ViewComponent>(
  typeKey: string,
): () => ComponentStore<Component> {
  const useStore: () => ComponentStore = defineStore(`${typeKey}-component`, () => {
    const component = shallowRef<ViewComponent | null>(null)
    const ready = new Deferred<ViewComponent>()

    const setView = (newComponent: ViewComponent): void => {
      component.value = newComponent
      ready.resolve(newComponent)
    }
    return { component, setView, ensureComponent: () => ready.promise }
  })
  // Nothing else ever enters the store than what its type's item view mounts.
  return useStore as () => ComponentStore<Component>
}

function createPageStore(typeKey: string): () => PageStore {
  return defineStore(`${typeKey}-page`, () => {
    const currentPage = shallowRef(0)
    const totalPage = shallowRef(0)
    const displayFit = shallowRef(true)

    const setDisplayFit = (fit: boolean): void => {
      displayFit.value = fit
    }
    const setPage = (current: number, total: number): void => {
      currentPage.value = current
      totalPage.value = total
    }
    const refreshByComponent = (component: PageComponent): void => {
      setDisplayFit(!component.isZoomResetable())
      setPage(component.getShowingPage(), component.getTotalPages())
    }
    return { currentPage, totalPage, displayFit, setDisplayFit, setPage, refreshByComponent }
  })
}
