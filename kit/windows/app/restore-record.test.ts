/*
 * Checks which parts of a stored record outlive a new one, depending on what the person has
 * changed.
 */
import { expect, it } from 'vitest'
import { nextRecord } from './restore-record.ts'

const place = { left: 10, top: 20, width: 300, height: 200 }
/**
 * The height of 0 counts as unknown, so the record takes 200 from `place` even where the size is
 * unchanged.
 */
const stored = { pageX: 70, pageY: 80, width: 900, height: 0 }

it.each([
  { what: 'nothing', isMoved: false, isResized: false, kept: { left: 70, top: 80, width: 900 } },
  { what: 'the place', isMoved: true, isResized: false, kept: { width: 900 } },
  { what: 'the size', isMoved: false, isResized: true, kept: { left: 70, top: 80 } },
])('keeps what is stored where the person has changed $what', ({ isMoved, isResized, kept }) => {
  const record = nextRecord(place, false, stored, { isMoved, isResized })
  expect(record).toEqual({ ...place, ...kept, fromRestore: true, maximized: false })
})
