/*
 * Passes the touches that bubble up to the root element on to a list of gestures, which dispatch
 * events of their own. Installing the plugin builds the manager and replaces the placeholder in
 * `useGestureManager`.
 */
import { makeManager, makeSymbol, notInstalled } from '#kit/core/manager.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import { DoubleTapGesture } from './double-tap-gesture.ts'
import type { TouchHandler } from './gesture.ts'
import { LongPressGesture } from './long-press-gesture.ts'
import { SwipeGesture } from './swipe-gesture.ts'

export interface GestureManagerOptions {
  /** Gestures of the application's own, besides the kit's. */
  gestures?: readonly TouchHandler[]
}

/**
 * Turns the touches of the page into the events that components know from the mouse. It listens for
 * the life of the page.
 */
export class GestureManager {
  /**
   * Read anew for each touch event, so a gesture added or removed later counts from the next event
   * on.
   */
  readonly gestures: TouchHandler[]

  constructor(options: GestureManagerOptions = {}) {
    // The order is that of the calls: the kit's gestures see a touch before the application's. The
    // given list is copied, so changing it afterwards has no effect.
    this.gestures = [
      new LongPressGesture(),
      new DoubleTapGesture(),
      new SwipeGesture(),
      ...(options.gestures ?? []),
    ]
    // Needs a `document`. An element that stops a touch event from bubbling hides it from every
    // gesture here.
    const root = document.documentElement
    root.addEventListener('touchstart', event => this.onTouchStart(event))
    root.addEventListener('touchmove', event => this.onTouchMove(event))
    root.addEventListener('touchend', event => this.onTouchEnd(event))
    root.addEventListener('touchcancel', event => this.onTouchCancel(event))
  }

  /**
   * A gesture added while a finger is down gets the end of that touch without its start.
   */
  addGesture(gesture: TouchHandler): void {
    this.gestures.push(gesture)
  }

  onTouchStart(event: TouchEvent): void {
    for (const gesture of this.gestures) gesture.onTouchStart(event)
  }

  onTouchMove(event: TouchEvent): void {
    for (const gesture of this.gestures) gesture.onTouchMove(event)
  }

  onTouchEnd(event: TouchEvent): void {
    for (const gesture of this.gestures) gesture.onTouchEnd(event)
  }

  onTouchCancel(event: TouchEvent): void {
    for (const gesture of this.gestures) gesture.onTouchCancel?.(event)
  }
}

export const gestureSymbol = makeSymbol<GestureManager>('gestureManager')

export let useGestureManager = notInstalled<GestureManager>('GestureManagerPlugin')

export const GestureManagerPlugin = makePlugin({}, (app, options?: GestureManagerOptions) => {
  const manager = new GestureManager(options)
  useGestureManager = makeManager(app, '$gestureManager', manager, gestureSymbol)
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $gestureManager?: GestureManager
  }
}
