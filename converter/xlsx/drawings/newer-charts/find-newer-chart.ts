import type { XmlElement } from '../../../xml/xml-element.ts'
import { findNewerFrame } from '../newer-frame.ts'

/** The frame of a chart that only newer programs show. */
export function findNewerChart(content: XmlElement): XmlElement | undefined {
  const newer = findNewerFrame(content)
  return newer?.shown.some(({ name }) => /^cx?:chart$/.test(name)) ? newer.frame : undefined
}
