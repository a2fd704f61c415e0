import { type FormBlank, unanswered } from '../../form-blank.ts'
import type { Destination } from '../destination.ts'

/** Reads the group that describes the blank of a form. */
export class FormReader implements Destination, FormBlank {
  kind = 0
  answer = unanswered
  usual = 0
  readonly entries: string[] = []

  text(): void {}

  control(word: string, value = 0): void {
    if (word === 'fftype') this.kind = value
    else if (word === 'ffres') this.answer = value
    else if (word === 'ffdefres') this.usual = value
  }
}
