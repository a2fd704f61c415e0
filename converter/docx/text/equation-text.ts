import {
  childElement,
  childrenNamed,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'

export interface EquationPiece {
  readonly text: string
  readonly script: 'super' | 'sub' | undefined
}

/** An equation on one line: fractions with a stroke, roots with their sign, indices raised and lowered. */
export function equationText(equation: XmlElement): EquationPiece[] {
  const pieces: EquationPiece[] = []
  read(equation, undefined, pieces)
  return pieces
}

function read(
  element: XmlElement | undefined,
  script: EquationPiece['script'],
  pieces: EquationPiece[],
): void {
  if (!element) return
  const add = (text: string) => pieces.push({ text, script })
  const part = (name: string, as = script) => read(childElement(element, name), as, pieces)
  const grouped = (name: string) => {
    const from = pieces.length
    part(name)
    const length = pieces.slice(from).reduce((sum, piece) => sum + piece.text.length, 0)
    if (length < 2) return
    pieces.splice(from, 0, { text: '(', script })
    add(')')
  }
  const properties = childElement(element, `${element.name}Pr`)
  switch (element.name) {
    case 'm:t':
    case 'w:t':
      add(ownText(element))
      return
    case 'm:f':
      grouped('m:num')
      add('/')
      grouped('m:den')
      return
    case 'm:rad':
      part('m:deg', 'super')
      add('√')
      grouped('m:e')
      return
    case 'm:sSup':
    case 'm:sSub':
    case 'm:sSubSup':
    case 'm:sPre':
      if (element.name !== 'm:sPre') part('m:e')
      part('m:sub', 'sub')
      part('m:sup', 'super')
      if (element.name === 'm:sPre') part('m:e')
      return
    case 'm:nary':
      add(childElement(properties, 'm:chr')?.attributes['m:val'] ?? '∫')
      part('m:sub', 'sub')
      part('m:sup', 'super')
      part('m:e')
      return
    case 'm:d': {
      const sign = (name: string, usual: string) =>
        childElement(properties, name)?.attributes['m:val'] ?? usual
      add(sign('m:begChr', '('))
      childrenNamed(element, 'm:e').forEach((inner, index) => {
        if (index > 0) add(sign('m:sepChr', '|'))
        read(inner, script, pieces)
      })
      add(sign('m:endChr', ')'))
      return
    }
    case 'w:del':
    case 'w:rPr':
      return
    default:
      for (const child of elements(element)) read(child, script, pieces)
  }
}
