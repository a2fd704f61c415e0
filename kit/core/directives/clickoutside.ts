import {
  type ComponentPublicInstance,
  type DirectiveBinding,
  Fragment,
  isVNode,
  Teleport,
  type VNode,
} from 'vue'
import { isList } from '#common/is-list.ts'
import { createDOMEvent, on } from '../dom/events.ts'
import { walkChildren } from '../events/children.ts'
import { defineDirective, directiveHooks } from '../hooks.ts'
import { getInstance } from '../render/instance.ts'

const CLICK_OUTSIDE_CTX = '__orliclickoutside__'
const CLICK_OUTSIDE_EVENT = 'clickoutside'

/** An element or a component whose element counts as inside. */
type Inside = Element | ComponentPublicInstance | null | undefined
type InsideList = Inside | readonly Inside[]

type ClickOutsideBinding = DirectiveBinding<
  /** Called with the "clickoutside" event. False switches the directive off. */
  ((event: Event) => void) | false | undefined,
  /** Everything rendered below the component that the directive stands in counts as inside. */
  'children',
  InsideList | ((node: VNode, binding: ClickOutsideBinding) => InsideList)
>

/** What an element carries while presses outside it are watched for. */
interface ClickOutsideRecord {
  /** Counts the records of the page, for apps that look into one */
  readonly id: number
  validateFn: (press: Event) => void
  readonly disposedFn: () => void
  /** ms since the page's time origin, as the time stamps of events */
  readonly attachTimestamp: number
}

type WatchedElement = HTMLElement & { [CLICK_OUTSIDE_CTX]?: ClickOutsideRecord }

const watched = new Set<WatchedElement>()
let lastId = 0
let isListening = false

/**
 * Looks whether this press is outside the watched elements. The page's own presses come here by
 * themselves, except those that a component keeps from bubbling.
 */
export function doHandler(press: Event): void {
  // A handler may remove elements from the set, which then are left out, and add others, which are
  // younger than the press.
  for (const element of watched) element[CLICK_OUTSIDE_CTX]?.validateFn(press)
}

/** Tells an element that the pointer was pressed anywhere outside it. */
export const clickoutside = defineDirective({
  [directiveHooks.mounted](element: WatchedElement, binding: ClickOutsideBinding, node: VNode) {
    listen()
    if (binding.value !== false) attach(element, binding, node)
  },
  [directiveHooks.updated](element: WatchedElement, binding: ClickOutsideBinding, node: VNode) {
    const record = element[CLICK_OUTSIDE_CTX]
    if (binding.value === false) detach(element)
    else if (record) record.validateFn = outsideTest(element, binding, node)
    else attach(element, binding, node)
  },
  [directiveHooks.unmounted](element: WatchedElement) {
    detach(element)
  },
})

function listen(): void {
  if (isListening) return
  isListening = true
  on(document.documentElement, ['mousedown', 'touchstart'], doHandler, { passive: true })
}

function attach(element: WatchedElement, binding: ClickOutsideBinding, node: VNode): void {
  if (element[CLICK_OUTSIDE_CTX]) return
  const { value } = binding
  lastId += 1
  element[CLICK_OUTSIDE_CTX] = {
    id: lastId,
    validateFn: outsideTest(element, binding, node),
    // The first handler stays, even if the binding gets another one later.
    disposedFn: on(element, CLICK_OUTSIDE_EVENT, event => {
      if (typeof value === 'function') value(event)
    }),
    attachTimestamp: performance.now(),
  }
  watched.add(element)
}

function detach(element: WatchedElement): void {
  element[CLICK_OUTSIDE_CTX]?.disposedFn()
  delete element[CLICK_OUTSIDE_CTX]
  watched.delete(element)
}

function outsideTest(element: WatchedElement, binding: ClickOutsideBinding, node: VNode) {
  return (press: Event): void => {
    const { target } = press
    if (!(target instanceof Node) || element.contains(target)) return
    // A press that opens a popup is still on its way up when the popup starts to watch.
    if (press.timeStamp < (element[CLICK_OUTSIDE_CTX]?.attachTimestamp ?? 0)) return
    for (const inside of insideThings(binding, node)) {
      for (const root of rootsOf(inside)) if (root.contains(target)) return
    }
    const event = createDOMEvent(CLICK_OUTSIDE_EVENT, { bubbles: false, cancelable: false })
    element.dispatchEvent(event)
  }
}

/** Gathered anew for every press, and no further than needed: there may be thousands. */
function* insideThings(binding: ClickOutsideBinding, node: VNode): Generator<Inside, void> {
  const { arg } = binding
  const extras = typeof arg === 'function' ? arg(node, binding) : arg
  if (isList(extras)) yield* extras
  else yield extras

  const owner = getInstance(binding)
  if (binding.modifiers.children && owner) yield* walkChildren(owner)
}

function* rootsOf(inside: Inside): Generator<Node, void> {
  if (inside instanceof Node) yield inside
  else if (inside) yield* rootNodes(inside.$.subTree)
}

/** Of a component that draws several elements, or draws elsewhere, `$el` is only a mark. */
function* rootNodes(drawn: VNode): Generator<Node, void> {
  const { type, children, component, el } = drawn
  if ((type === Teleport || type === Fragment) && Array.isArray(children)) {
    for (const child of children) if (isVNode(child)) yield* rootNodes(child)
  } else if (component) {
    yield* rootNodes(component.subTree)
  } else if (el instanceof Node) {
    yield el
  }
}
