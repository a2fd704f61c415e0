import type { NodeJson } from '../nodes/node-json.ts'

/** A document for benchmarks: sections of 20 paragraphs, each with three texts in a few styles: 81 nodes a section. */
export function largeDocument(sections: number): NodeJson {
  const styles = [[{ _: 'strong' }], [{ _: 'font_size', value: 9 }, { _: 'strong' }], undefined]
  const paragraph = (index: number): NodeJson => ({
    type: 'paragraph',
    attrs: index % 5 === 0 ? { align: 'center' } : {},
    content: styles.map((marks, i) => ({
      type: 'text',
      ...(marks && { marks }),
      text: `Text ${i} of paragraph ${index}, long enough for a line.`,
    })),
  })
  const section = (index: number): NodeJson => ({
    type: 'quote',
    content: Array.from({ length: 20 }, (_, i) => paragraph(20 * index + i)),
  })
  return { type: 'doc', content: Array.from({ length: sections }, (_, i) => section(i)) }
}
