import type { EditorView } from '../view/editor-view.ts'
import { createScheduleTimer, type ScheduleTimer } from './schedule-timer.ts'

/** Asks for the next step of a flush, which the browser runs soon. Only one request waits at a time. */
export class FlushRequest {
  readonly #view: EditorView
  #timer: ScheduleTimer | undefined
  /** the id of the frame or timer that will run the next step */
  flushScheduled: number | undefined
  #isEnded = false

  constructor(view: EditorView) {
    this.#view = view
  }

  /** Made when it is first needed: the view has its place on a page by then. */
  get scheduleTimer(): ScheduleTimer {
    this.#timer ??= createScheduleTimer(this.#view.root)
    return this.#timer
  }

  requestFlush(): void {
    if (this.#isEnded) return
    this.flushScheduled ??= this.scheduleTimer.request(() => {
      this.flushScheduled = undefined
      this.#view.flushProgressive()
    })
  }

  cancelFlush(): void {
    if (this.flushScheduled === undefined) return
    this.scheduleTimer.cancel(this.flushScheduled)
    this.flushScheduled = undefined
  }

  /** Moves to the timer that suits the visibility of the page. */
  readonly updateScheduleTimer = (): void => {
    const isScheduled = this.flushScheduled !== undefined
    this.cancelFlush()
    this.#timer = undefined
    if (isScheduled) this.requestFlush()
  }

  /** No further step runs. */
  end(): void {
    this.#isEnded = true
    this.cancelFlush()
  }
}
