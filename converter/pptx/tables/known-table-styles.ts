/*
 * Builds the XML of a table style from nothing but its id, in the same `a:tblStyle` form that a
 * file would use to define one. `findKnownStyle` looks for the design that lists the id, takes the
 * leading colour from the id's place in that list, and lets the design write its parts in that
 * colour. The small helpers above the designs nest into each other: colours go into fills and
 * lines, and these go into the parts of a table. Colours stay names from the theme, so nothing
 * here resolves them to actual values. Elements are built anew on every call.
 */
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** A style that every program has: files may name it without telling what it looks like. */
export function findKnownStyle(id: string): XmlElement | undefined {
  // The match is exact, braces and upper case included. Ids are unique across the designs, so
  // their order doesn't matter. The gaps in `ids` can't match, as `id` is a string.
  const design = designs.find(({ ids }) => ids.includes(id))
  if (!design) return undefined
  // The second id of a design has index 1 and so leads with `accent1`. The `!` holds as long as no
  // design lists more ids than `leads` has colours.
  const lead = leads[design.ids.indexOf(id)]!
  return makeElement('a:tblStyle', {}, design.write(lead))
}

/** The colours of the theme that lead in the versions of a design, in the order of their ids. */
const leads = ['dk1', 'accent1', 'accent2', 'accent3', 'accent4', 'accent5', 'accent6']

/**
 * One look in up to seven colours. A new design needs its ids in the order of `leads`, with a gap
 * kept wherever a colour has no version: otherwise all later ids get the wrong colour.
 */
interface Design {
  /** by the place of their colour in `leads`; undefined where programs have no such version */
  readonly ids: readonly (string | undefined)[]
  /**
   * Returns the children of `a:tblStyle`. Helpers such as `bands` and `columns` give two parts at
   * once, which is why the designs flatten their lists by one level.
   */
  write(lead: string): readonly XmlElement[]
}

/**
 * `change` becomes a child of the colour and modifies it, as in `color('accent1', tint(20))`.
 */
const color = (name: string, change?: XmlElement) =>
  makeElement('a:schemeClr', { val: name }, [change])
const solid = (name: string, change?: XmlElement) =>
  makeElement('a:solidFill', {}, [color(name, change)])
/**
 * Table styles wrap a part's fill in `a:fill`, while lines take the bare `a:solidFill`. So `lines`
 * uses `solid`, and `ground` needs `fill`.
 */
const fill = (name: string, change?: XmlElement) => makeElement('a:fill', {}, [solid(name, change)])
/** `share` is in percent. */
const tint = (share: number) => makeElement('a:tint', { val: share * 1000 })
/**
 * The share is what remains of the colour, the rest being black: `shade(40)` is darker than
 * `shade(60)`. With `tint` the rest is white, so `tint(20)` is paler than `tint(40)`. Values are
 * in thousandths of a percent: 20 becomes 20000.
 */
const shade = (share: number) => makeElement('a:shade', { val: share * 1000 })
/**
 * Lets what lies behind the cell show through, where `tint` gives an opaque pale colour.
 * `alpha(20)` covers by a fifth.
 */
const alpha = (share: number) => makeElement('a:alpha', { val: share * 1000 })

/**
 * These names become element names inside `a:tcBdr`, so they have to be spelled as the format has
 * them.
 */
const around = ['left', 'right', 'top', 'bottom']
/**
 * Adds the lines between rows (`insideH`) and between columns (`insideV`) to the outer four.
 */
const everywhere = [...around, 'insideH', 'insideV']
/** `width` is in EMU, of which a point has 12 700. */
const lines = (sides: readonly string[], name: string, width = 12_700) =>
  sides.map(side =>
    makeElement(`a:${side}`, {}, [makeElement('a:ln', { w: width }, [solid(name)])]),
  )

/** The theme's own lines, from the finest (1) to the strongest (3). */
const themedLines = (sides: readonly string[], index: number, name: string, change?: XmlElement) =>
  sides.map(side => {
    // No width is written, unlike in `lines`: the index picks a line of the theme, which brings
    // its own width, and the colour is handed to it.
    const line = makeElement('a:lnRef', { idx: index }, [color(name, change)])
    return makeElement(`a:${side}`, {}, [line])
  })

/**
 * What a design says about one region of the table. Fields left out add no setting of their own to
 * that region.
 */
interface Part {
  /** the colour of the text */
  readonly ink?: string
  /**
   * Left out, no `b` value is given, which is not the same as turning bold off.
   */
  readonly isBold?: boolean
  /**
   * Elements already named after their sides, as `lines` and `themedLines` make them.
   */
  readonly borders?: readonly XmlElement[]
  /**
   * An `a:fill` element, not a bare colour.
   */
  readonly ground?: XmlElement
}

/**
 * `name` is the region's element name, such as `wholeTbl` or `band1H`. The order of the children
 * follows the format's schema: the font before the colour, and the borders before the fill.
 */
const part = (name: string, { ink, isBold, borders, ground }: Part): XmlElement =>
  makeElement(`a:${name}`, {}, [
    makeElement('a:tcTxStyle', { b: isBold ? 'on' : undefined }, [
      makeElement('a:fontRef', { idx: 'minor' }),
      ink ? color(ink) : undefined,
    ]),
    makeElement('a:tcStyle', {}, [makeElement('a:tcBdr', {}, borders), ground]),
  ])

/**
 * Only the first band of each direction gets a look. The bands between them have no part of their
 * own and keep that of `wholeTbl`.
 */
const bands = (look: Part) => [part('band1H', look), part('band1V', look)]
/**
 * Bold comes before the spread, so a look may override it. Called without a look, the outer
 * columns differ from the others by bold text alone.
 */
const columns = (look: Part = {}) => [
  part('firstCol', { isBold: true, ...look }),
  part('lastCol', { isBold: true, ...look }),
]
/**
 * Bold unless the look says otherwise, as in `columns`.
 */
const firstRow = (look: Part) => part('firstRow', { isBold: true, ...look })
const lastRow = (look: Part) => part('lastRow', { isBold: true, ...look })

/** Light designs stand on the slide's own ground, and are written in its ink. */
const inkOf = (lead: string) => (lead === 'dk1' ? 'tx1' : lead)

const designs: readonly Design[] = [
  {
    // No design but a grid.
    ids: ['{5940675A-B579-460E-94D1-54222C63F5DA}'],
    // Has a single id and ignores the lead, so the grid is drawn in the text colour.
    write: () => [part('wholeTbl', { borders: lines(everywhere, 'tx1') })],
  },
  {
    // Light 1: lines above and below
    ids: [
      '{9D7B26C5-4107-4FEC-AEDC-1716B250A1EF}',
      '{3B4B98B0-60AC-42C2-AFA5-B58CD77FA1E5}',
      '{0E3FDE45-AF77-4B5C-9715-49D594BDF05E}',
      '{C083E6E3-FA7D-4D7B-A595-EF9225AFEA82}',
      '{D27102A9-8310-4765-A935-A1911B00CA55}',
      '{5FD0F851-EC5A-4D38-B0AD-8093EC10F338}',
      '{68D230F3-CF80-4859-8CE7-A43EE81993B5}',
    ],
    // The bands are see-through at 20 percent, so the slide's ground still shows behind them.
    write(lead) {
      const own = inkOf(lead)
      return [
        part('wholeTbl', { ink: 'tx1', borders: lines(['top', 'bottom'], own) }),
        bands({ ground: fill(own, alpha(20)) }),
        columns(),
        lastRow({ borders: lines(['top'], own) }),
        firstRow({ borders: lines(['bottom'], own) }),
      ].flat()
    },
  },
  {
    // Light 2: a frame and a strong heading
    ids: [
      '{7E9639D4-E3E2-4D34-9284-5A2195B3D0D7}',
      '{69012ECD-51FC-41F1-AA8D-1B2483CD663E}',
      '{72833802-FEF1-4C79-8D5D-14CF1EAF98D9}',
      '{F2DE63D5-997A-4646-A377-4702673A728D}',
      '{17292A2E-F333-43FB-9621-5CBBE7FDCDCB}',
      '{5A111915-BE36-4E01-A7E5-04B1672EAD32}',
      '{912C8C85-51F0-491E-9774-3900AFEF0FD7}',
    ],
    // Bands are told apart by lines instead of grounds: rows get theirs above and below, columns
    // at their sides. Only the heading is filled, hence its light ink.
    write(lead) {
      const own = inkOf(lead)
      return [
        part('wholeTbl', { ink: 'tx1', borders: lines(around, own) }),
        part('band1H', { borders: lines(['top', 'bottom'], own) }),
        part('band1V', { borders: lines(['left', 'right'], own) }),
        columns(),
        lastRow({ borders: lines(['top'], own) }),
        firstRow({ ink: 'bg1', ground: fill(own) }),
      ].flat()
    },
  },
  {
    // Light 3: a grid
    ids: [
      '{616DA210-FB5B-4158-B5E0-FEB733F419BA}',
      '{BC89EF96-8CEA-46FF-86C4-4CE0E7609802}',
      '{5DA37D80-6434-44D0-A028-1B22A696006F}',
      '{8799B23B-EC83-4686-B30A-512413B5E67A}',
      '{ED083AE6-46FA-4A59-8FB0-9F97EB10719F}',
      '{BDBED569-4797-4DF1-A0F4-6AAB3CD982D8}',
      '{E8B1032C-EA38-4F05-BA0D-38AFFFC7BED3}',
    ],
    // The line under the heading is 25 400 EMU, or 2 points, to stand out from the grid's 1 point.
    write(lead) {
      const own = inkOf(lead)
      return [
        part('wholeTbl', { ink: 'tx1', borders: lines(everywhere, own) }),
        bands({ ground: fill(own, alpha(20)) }),
        columns(),
        lastRow({ borders: lines(['top'], own) }),
        firstRow({ ink: own, borders: lines(['bottom'], own, 25_400) }),
      ].flat()
    },
  },
  {
    // Medium 1: lines between the rows
    ids: [
      '{793D81CF-94F2-401A-BA57-92F5A7B2D0C5}',
      '{B301B821-A1FF-4177-AEE7-76D212191A09}',
      '{9DCAF9ED-07DC-4A11-8D7F-57B35C25682E}',
      '{1FECB4D8-DB02-4DC6-A0A2-4F2EBAE1DC90}',
      '{1E171933-4619-4E11-9A3F-F7608DF75F80}',
      '{FABFCF23-3B69-468F-B69F-88F6DE6A72F2}',
      '{10A1B5D5-9B99-4C35-A422-299274C87663}',
    ],
    // `insideV` is missing on purpose of the look: rows are separated by lines, columns are not.
    write: lead =>
      [
        part('wholeTbl', {
          ink: 'dk1',
          borders: lines([...around, 'insideH'], lead),
          ground: fill('lt1'),
        }),
        bands({ ground: fill(lead, tint(20)) }),
        columns(),
        lastRow({ borders: lines(['top'], lead), ground: fill('lt1') }),
        firstRow({ ink: 'lt1', ground: fill(lead) }),
      ].flat(),
  },
  {
    // Medium 2: that of new tables
    ids: [
      '{073A0DAA-6AF3-43AB-8588-CEC1D06C72B9}',
      '{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}',
      '{21E4AEA4-8DFA-4A89-87EB-49C32662AFE0}',
      '{F5AB1C69-6EDB-4FF4-983F-18BD219EF322}',
      '{00A15C55-8517-42AA-B614-E9B94910E393}',
      '{7DF18680-E054-41AD-8BC1-D1AEF772440D}',
      '{93296810-A885-4BE3-A3E7-6D5BEEA58F35}',
    ],
    // `strong` is shared by the heading, the last row and both outer columns. The 38 100 EMU are 3
    // points, which set these rows off from the 1 point grid.
    write(lead) {
      const strong = { ink: 'lt1', ground: fill(lead) }
      return [
        part('wholeTbl', {
          ink: 'dk1',
          borders: lines(everywhere, 'lt1'),
          ground: fill(lead, tint(20)),
        }),
        bands({ ground: fill(lead, tint(40)) }),
        columns(strong),
        lastRow({ ...strong, borders: lines(['top'], 'lt1', 38_100) }),
        firstRow({ ...strong, borders: lines(['bottom'], 'lt1', 38_100) }),
      ].flat()
    },
  },
  {
    // Medium 3: dark lines around a strong heading
    ids: [
      '{8EC20E35-A176-4012-BC5E-935CFFF8708E}',
      '{6E25E649-3F16-4E02-A733-19D2CDBF48F0}',
      '{85BE263C-DBD7-4A20-BB59-AAB30ACAA65A}',
      '{EB344D84-9AFB-497E-A393-DC336BA19D2E}',
      '{EB9631B5-78F2-41C9-869B-9F39066F8104}',
      '{74C1A8A3-306A-4EB7-A6B1-4F7E0EB9C5D6}',
      '{2A488322-F2BA-4B5B-9748-0D474271808F}',
    ],
    // The lead only colours the heading and the outer columns. Lines and bands use `dk1` in all
    // versions.
    write(lead) {
      const strong = { ink: 'lt1', ground: fill(lead) }
      return [
        part('wholeTbl', {
          ink: 'dk1',
          borders: lines(['top', 'bottom'], 'dk1', 25_400),
          ground: fill('lt1'),
        }),
        bands({ ground: fill('dk1', tint(20)) }),
        columns(strong),
        lastRow({ ink: 'dk1', borders: lines(['top'], 'dk1'), ground: fill('lt1') }),
        firstRow({ ...strong, borders: lines(['bottom'], 'dk1', 25_400) }),
      ].flat()
    },
  },
  {
    // Medium 4: a grid on a light ground
    ids: [
      '{D7AC3CCA-C797-4891-BE02-D94E43425B78}',
      '{69CF1AB2-1976-4502-BF36-3FF5EA218861}',
      '{8A107856-5554-42FB-B03E-39F5DBC370BA}',
      '{0505E3EF-67EA-436B-97B2-0124C06EBD24}',
      '{C4B1156A-380E-4F78-BDF5-A606A8083BF9}',
      '{22838BEF-8BB2-4498-84A7-C5851F593DF1}',
      '{16D9F66E-5EB9-4882-86FB-DCBF35E3C3E4}',
    ],
    // The same `ground` element is placed in three parts, so a change made to it in one place
    // would show in all of them.
    write(lead) {
      const ground = fill(lead, tint(20))
      return [
        part('wholeTbl', { ink: 'dk1', borders: lines(everywhere, lead), ground }),
        bands({ ground: fill(lead, tint(40)) }),
        columns(),
        lastRow({ borders: lines(['top'], lead, 25_400), ground }),
        firstRow({ ink: lead, ground }),
      ].flat()
    },
  },
  {
    // Themed 1: a grid in the colour of its heading
    ids: [
      undefined,
      '{3C2FFA5D-87B4-456A-9821-1D502468CF0F}',
      '{284E427A-3D55-4303-BF80-6455036E1DE7}',
      '{69C7853C-536D-4A76-A0AE-DD22124D55A5}',
      '{775DCB02-9BB8-47FD-8907-85C794F793BA}',
      '{35758FB7-9AC5-4552-8A53-C91805E547FA}',
      '{08FB837D-C827-4EFA-A057-4D05807E0F7C}',
    ],
    // The gap at the front stands for `dk1`. Without it, the first id would no longer lead with
    // `accent1`.
    write: lead =>
      [
        part('wholeTbl', { ink: 'dk1', borders: themedLines(everywhere, 1, lead) }),
        bands({ ground: fill(lead, alpha(40)) }),
        part('lastCol', { isBold: true, borders: themedLines(['left'], 2, lead) }),
        part('firstCol', { isBold: true, borders: themedLines(['right'], 2, lead) }),
        lastRow({ borders: themedLines(['top', 'bottom'], 2, lead) }),
        firstRow({ ink: 'lt1', borders: themedLines(['bottom'], 2, 'lt1'), ground: fill(lead) }),
      ].flat(),
  },
  {
    // Themed 2: one strong ground behind all cells
    ids: [
      undefined,
      '{D113A9D2-9D6B-4929-AA2D-F23B5EE8CBE7}',
      '{18603FDC-E32A-4AB5-989C-0864C3EAD2B8}',
      '{306799F8-075E-4A3A-A7F6-7FBC6576F1A4}',
      '{E269D01E-BC32-4049-B463-5C60D7B0CCD2}',
      '{327F97BB-C833-4FB7-BDE5-3F7075034690}',
      '{638B1855-1B75-4FBE-930C-398BA8C253C6}',
    ],
    // `a:tblBg` is a sibling of the parts and fills the whole table once. `wholeTbl` therefore has
    // no ground, and the bands only lighten what lies below with 20 percent of `lt1`.
    write: lead =>
      [
        makeElement('a:tblBg', {}, [makeElement('a:fillRef', { idx: 3 }, [color(lead)])]),
        part('wholeTbl', { ink: 'lt1', borders: themedLines(around, 1, lead, tint(50)) }),
        bands({ ground: fill('lt1', alpha(20)) }),
        part('lastCol', { isBold: true, borders: themedLines(['left'], 2, 'lt1') }),
        part('firstCol', { isBold: true, borders: themedLines(['right'], 2, 'lt1') }),
        lastRow({ borders: themedLines(['top'], 2, 'lt1') }),
        firstRow({ borders: themedLines(['bottom'], 3, 'lt1') }),
      ].flat(),
  },
  {
    // Dark 1: strong grounds under a black heading
    ids: [
      '{E8034E78-7F5D-4C2E-B375-FC64B27BC917}',
      '{125E5076-3810-47DD-B79F-674D7AD40C01}',
      '{37CE84F3-28C3-443E-9E96-99CF82512B78}',
      '{D03447BB-5D67-496B-8E87-E561075AD55C}',
      '{E929F9F4-4A8F-4326-A1B4-22849713DDAB}',
      '{8FD4443E-F989-4FC4-A0C8-D5A2AF1F390B}',
      '{AF606853-7671-496A-8E4F-DF71F8EC918B}',
    ],
    // Emphasis grows from `usual` to `strongest`. Accents get there by darkening: full colour,
    // then shades of 60 and 40 percent. For `dk1`, which has little room to darken, tints of 20,
    // 40 and 60 percent do it, and the text on these pale grounds is dark.
    write(lead) {
      const isBlack = lead === 'dk1'
      const usual = isBlack ? fill(lead, tint(20)) : fill(lead)
      const strong = fill(lead, isBlack ? tint(40) : shade(60))
      const strongest = fill(lead, isBlack ? tint(60) : shade(40))
      const line = (side: string) => lines([side], 'lt1', 25_400)
      return [
        part('wholeTbl', { ink: isBlack ? 'dk1' : 'lt1', ground: usual }),
        bands({ ground: strong }),
        part('lastCol', { isBold: true, borders: line('left'), ground: strong }),
        part('firstCol', { isBold: true, borders: line('right'), ground: strong }),
        lastRow({ borders: line('top'), ground: strongest }),
        firstRow({ ink: 'lt1', borders: line('bottom'), ground: fill('dk1') }),
      ].flat()
    },
  },
  {
    // Dark 2: light grounds under a heading in another colour
    ids: [
      '{5202B0CA-FC54-4496-8BCA-5EF66A818D29}',
      '{0660B408-B3CF-4A94-85FC-2B1E0A45F4A2}',
      undefined,
      '{91EBBBCC-DAD2-459C-BE2E-F6DE35CF9A28}',
      undefined,
      '{46F890A9-2807-4EBB-B81D-B2AA78EC7F39}',
    ],
    // The heading takes the colour after the lead: `accent1` gets `accent2`, `accent3` gets
    // `accent4`, `accent5` gets `accent6`, while `dk1` keeps itself. The gaps in `ids` are the
    // colours used up as headings. An id for `accent6` would find no next colour.
    write(lead) {
      const ground = fill(lead, tint(20))
      const heading = lead === 'dk1' ? lead : leads[leads.indexOf(lead) + 1]!
      return [
        part('wholeTbl', { ink: 'dk1', ground }),
        bands({ ground: fill(lead, tint(40)) }),
        columns(),
        lastRow({ borders: lines(['top'], 'dk1'), ground }),
        firstRow({ ink: 'lt1', ground: fill(heading) }),
      ].flat()
    },
  },
]
