/*
 * Builds the element around a popup's content and joins three concerns on it: its placement, its
 * z-index and the memory of its anchor. The caller's render function calls `render`, which fills
 * `alignEl`; the aligning code works on that element and answers through `alignStyle`, which the
 * next render applies.
 */
import { type Ref, type StyleValue, shallowRef, type VNode, watch } from 'vue'
import type { AlignResult } from '../align/align-manager.ts'
import { type AlignProps, type UseAlign, useAlign } from '../align/use-align.ts'
import { rememberAnchor } from '../focus/remember-focus.ts'
import { usePopupStyle } from './popup-style.ts'
import './portal-target.css'

/** Anything that the framework takes as classes. */
export type ClassValue = string | Record<string, unknown> | readonly ClassValue[] | null | undefined

/** What the sending portal says about the element around its content. */
export interface PortalTargetData extends Pick<AlignProps, 'anchor' | 'alignment'> {
  innerStyle?: StyleValue
  innerClass?: ClassValue
}

export interface TargetContentProps extends PortalTargetData, AlignProps {
  acquireZIndex?: boolean
  customStyle?: StyleValue
  customClass?: ClassValue
}

export interface TargetContent extends Pick<UseAlign, 'doAlign' | 'mountTo'> {
  /** Draws the children in an element that is placed against the anchor. */
  render(children: () => VNode[] | undefined): VNode
}

/**
 * To be called during a component's setup, since the popup style registers lifecycle hooks on the
 * current instance. `props` is a ref, so later changes of its value are seen.
 */
export function useTargetContent({
  props,
  onAligned,
}: {
  props: Readonly<Ref<TargetContentProps>>
  onAligned?: (result: AlignResult) => void
}): TargetContent {
  const alignEl = shallowRef<HTMLElement | null>(null)
  const { alignStyle, mountTo, doAlign } = useAlign({ props, alignEl, onAligned })
  // Runs as soon as the ref is set, without waiting for a flush. The anchor is passed as a
  // function, so it is looked up when asked for; null, on removal, is skipped.
  watch(alignEl, popup => popup && rememberAnchor(popup, () => props.value.anchor), {
    flush: 'sync',
  })
  const popupStyle = usePopupStyle({
    // A getter, because the value is read at mounting and must be the current one then.
    get acquireZIndex() {
      return props.value.acquireZIndex
    },
  })

  const render = (children: () => VNode[] | undefined) => {
    const { innerClass, customClass, innerStyle, customStyle } = props.value
    return (
      <div
        ref={alignEl}
        class={['portal-target', innerClass, customClass]}
        style={[alignStyle.value, { ...popupStyle }, innerStyle, customStyle]}
      >
        {children()}
      </div>
    )
  }
  return { render, doAlign, mountTo }
}
