import type { RenderRecord, StopThreshold } from './render-pass-options.ts'

export type StopChecker = (record: RenderRecord) => boolean

/**
 * Says after which records a drawing in slices pauses. A time counts from now, then from each
 * pause.
 */
export function createStopChecker(threshold?: StopThreshold | null): StopChecker {
  if (typeof threshold === 'function') return record => threshold(record) === true
  const { preset, value = 0 } = threshold ?? {}
  if (preset === 'time') return afterTime(value)
  return preset === 'size' ? afterSize(value) : () => true
}

function afterTime(milliseconds: number): StopChecker {
  let start = performance.now()
  return () => {
    const now = performance.now()
    if (now - start < milliseconds) return false
    start = now
    return true
  }
}

function afterSize(size: number): StopChecker {
  let sum = 0
  return record => {
    sum += record.size
    if (sum < size) return false
    sum = 0
    return true
  }
}
