import { onScopeDispose, type Ref, type ShallowRef, shallowRef, watch } from 'vue'

/** px, with borders */
export interface ElementSize {
  readonly width: ShallowRef<number>
  readonly height: ShallowRef<number>
}

/**
 * The size of whatever element the reference holds, for as long as the component lives. While it holds none, the last size
 * stays.
 */
export function useElementSize(element: Readonly<Ref<HTMLElement | null>>): ElementSize {
  const width = shallowRef(element.value?.offsetWidth ?? 0)
  const height = shallowRef(element.value?.offsetHeight ?? 0)
  const observer = new ResizeObserver(([entry]) => {
    const { offsetWidth, offsetHeight } = entry!.target as HTMLElement
    width.value = offsetWidth
    height.value = offsetHeight
  })
  watch(
    element,
    current => {
      observer.disconnect()
      if (current) observer.observe(current)
    },
    { immediate: true },
  )
  onScopeDispose(() => observer.disconnect())
  return { width, height }
}
