import { defineComponent, Transition } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import './slide-up-down-transition.css'

/**
 * Saved as data attributes of the element until its transition ends. A leave that begins while the
 * element still enters finds them there, and doesn't save the half-open state.
 */
const savedStyles = ['overflow', 'paddingTop', 'paddingBottom'] as const
type SavedStyle = (typeof savedStyles)[number]

function save(element: HTMLElement): void {
  const computed = getComputedStyle(element)
  for (const name of savedStyles) element.dataset[name] ??= computed[name]
}

function restore(element: HTMLElement, ...names: readonly SavedStyle[]): void {
  for (const name of names) element.style[name] = element.dataset[name] ?? ''
}

function flatten(element: HTMLElement): void {
  Object.assign(element.style, { maxHeight: '0', paddingTop: '0', paddingBottom: '0' })
}

/** The saved values stay behind as styles of the element's own. */
function finish(element: HTMLElement): void {
  element.style.maxHeight = ''
  restore(element, ...savedStyles)
  for (const name of savedStyles) delete element.dataset[name]
}

/** Reading the size makes the browser apply the styles so far: the transition begins with them. */
function settle(element: HTMLElement): void {
  void element.offsetHeight
}

/** px, with the paddings. The transition is off meanwhile, or it would run to this height and back. */
function fullHeight(element: HTMLElement): number {
  const { transition } = element.style
  Object.assign(element.style, { transition: 'none', maxHeight: '' })
  restore(element, 'paddingTop', 'paddingBottom')
  const { scrollHeight } = element
  flatten(element)
  settle(element)
  element.style.transition = transition
  return scrollHeight
}

/** The steps of the framework's transition, by the names of the events that follow them */
const steps = {
  'before-enter'(element: HTMLElement) {
    save(element)
    flatten(element)
    settle(element)
  },
  enter(element: HTMLElement) {
    const height = fullHeight(element)
    element.style.maxHeight = height > 0 ? `${height}px` : ''
    restore(element, 'paddingTop', 'paddingBottom')
    element.style.overflow = 'hidden'
  },
  'after-enter': finish,
  'before-leave'(element: HTMLElement) {
    save(element)
    element.style.maxHeight = `${element.scrollHeight}px`
    element.style.overflow = 'hidden'
    settle(element)
  },
  leave(element: HTMLElement) {
    if (element.scrollHeight > 0) flatten(element)
  },
  'after-leave': finish,
}

/** Lets the element in its slot grow from nothing, and shrink to it. */
export const SlideUpDownTransition = defineComponent({
  name: 'SlideUpDownTransition',
  emits: eventNames('before-enter', 'enter', 'after-enter', 'before-leave', 'leave', 'after-leave'),
  methods: {
    handlerOf(step: keyof typeof steps) {
      return (element: Element) => {
        if (element instanceof HTMLElement) steps[step](element)
        $emit(this, step, element)
      }
    },
  },
  render() {
    return (
      <Transition
        name="slide-up-down"
        onBeforeEnter={this.handlerOf('before-enter')}
        onEnter={this.handlerOf('enter')}
        onAfterEnter={this.handlerOf('after-enter')}
        onBeforeLeave={this.handlerOf('before-leave')}
        onLeave={this.handlerOf('leave')}
        onAfterLeave={this.handlerOf('after-leave')}
      >
        {{ default: () => this.$slots.default?.() }}
      </Transition>
    )
  },
})
