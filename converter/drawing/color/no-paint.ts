/*
 * Shared elements that state no fill and, wrapping that, no outline.
 */
import { makeElement } from '../../xml/make-element.ts'

export const noFill = makeElement('a:noFill')

export const noLine = makeElement('a:ln', {}, [noFill])
