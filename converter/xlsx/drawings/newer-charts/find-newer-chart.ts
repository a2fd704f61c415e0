import { descendant, elements, type XmlElement } from '../../../xml/xml-element.ts'

/** The frame of a chart that a drawing shows in newer programs, and which others replace by words. */
export function findNewerChart(content: XmlElement): XmlElement | undefined {
  const [choice] = content.name === 'mc:AlternateContent' ? elements(content) : []
  const [frame] = choice ? elements(choice) : []
  const data = descendant(frame, 'a:graphic', 'a:graphicData')
  const isChart = data && elements(data).some(({ name }) => /^cx?:chart$/.test(name))
  return isChart ? frame : undefined
}
