/*
 * Hands whole drawings to `redrawSvg` as bytes and checks the answer: undefined for those that
 * take too long, else a new text with a count of what it costs. The first table only asks for that
 * verdict, the second one how much room ordinary drawings have left. The later tests compare the
 * new text itself, so helpers wrap markup in a square of 300 units and strip the outermost tags
 * again.
 */
import { expect, it } from 'vitest'
import { mostOfDrawing, svgCosts } from '../painting/costs.ts'
import { redrawSvg } from './redraw-svg.ts'

/**
 * Texts become UTF-8 here. Bytes pass as they are, so that a case can choose its own encoding.
 */
const redrawn = (source: string | Uint8Array) =>
  redrawSvg(typeof source === 'string' ? new TextEncoder().encode(source) : source)

const svg = (content: string, more = '') =>
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="300" height="300" ${more}>${content}</svg>`
const steps = (count: number, step: (at: number) => string) =>
  Array.from({ length: count }, (_, at) => step(at)).join('')
/**
 * Starts with the byte order mark FF FE and puts the low byte first: "#" becomes 23 00. The spread
 * goes by whole characters but only their first unit is written, so this holds for characters
 * below U+10000 only.
 */
const utf16 = (text: string) =>
  Uint8Array.from(
    [0xff, 0xfe, ...text].flatMap(one => {
      return typeof one === 'number' ? [one] : [one.charCodeAt(0) & 0xff, one.charCodeAt(0) >> 8]
    }),
  )
/**
 * Long enough to show whether a pattern starts over at each letter: that would take about 300,000²
 * / 2, or 45 billion, steps, and the case that uses them would not end in time.
 */
const [spaces, word] = [' '.repeat(300_000), 'a'.repeat(300_000)]
/** What a drawing holds, without the outermost element's tags. */
const content = (source: string | Uint8Array) =>
  redrawn(source)?.text.replace(/^<svg[^>]*>|<\/svg>$/g, '')

/** Each group draws the one before ten times. */
const bomb = (use: (id: string) => string, head = '') =>
  `${head}${svg(`<rect id="a0"/>${steps(6, at => `<g id="a${at + 1}">${use(`a${at}`).repeat(10)}</g>`)}`)}`
/**
 * `a0` to `a6` are all drawn, which makes 1 + 10 + … + 1,000,000 = 1,111,111 rectangles from only
 * sixty uses.
 */
const plainBomb = bomb(id => `<use href="#${id}"/>`)
/**
 * Each mask holds two rectangles that the mask before it covers, so the last rectangle needs 2^30,
 * over a billion, of those in `m0`. The first mask asks for number -1, which doesn't exist, and
 * that ends the chain. `style` says how a rectangle names its mask, so that the same chain can be
 * written in several ways.
 */
const masks = (style: (at: number) => string, sheet = '') =>
  svg(
    sheet +
      steps(
        30,
        at =>
          `<mask id="m${at}">${`<rect width="300" height="300" ${style(at - 1)}/>`.repeat(2)}</mask>`,
      ) +
      `<rect ${style(29)}/>`,
  )

// True stands for drawings that must be shown. Cheap and costly cases of the same kind stand in
// one table, so that a limit can be neither loosened nor tightened unnoticed: five blurred circles
// pass, twenty wide blurs don't. A part that uses itself passes because browsers draw nothing of
// it, and tiny dashes pass because the line becomes solid. The chain of 1000 clips and the 1000
// nested groups both go far beyond `maximalDepth`, which is 200.
it.each([
  ['a large plain drawing', svg('<path d="M0 0h1" fill="url(#a)"/>'.repeat(30_000)), true],
  [
    'small shapes that are moved by numbers without a comma between',
    svg(`<g transform="translate(9-9)">${'<path d="M0 0h1v1"/>'.repeat(20_000)}</g>`),
    true,
  ],
  ['a part that uses itself', svg('<g id="a"><use href="#a"/></g>'), true],
  ['parts used tenfold over and over', plainBomb, false],
  ['such a drawing in UTF-16', utf16(plainBomb), false],
  ['one with escaped addresses', bomb(id => `<use href="#%61${id.slice(1)}"/>`), false],
  ['one with line breaks in addresses', bomb(id => `<use xlink:href="&#10;#${id}"/>`), false],
  [
    'one with entities in addresses',
    bomb(id => `<use href="&h;${id}"/>`, '<!DOCTYPE svg [<!ENTITY h "#">]>'),
    false,
  ],
  ['masks by escaped styles', masks(at => `style="mask:u\\72l(#m${at})"`), false],
  ['masks in capital letters', masks(at => `mask="URL( '#m${at}' )"`), false],
  [
    'masks by variables in style sheets',
    masks(
      at => `id="r${at}"`,
      `<s:style xmlns:s="http://www.w3.org/2000/svg">${steps(31, at => `#r${at}{--a:url(#m${at});mask:var(--a)}`)}</s:style>`,
    ),
    false,
  ],
  [
    'a long chain of clips',
    svg(
      `${steps(1000, at => `<clipPath id="c${at + 1}" clip-path="url(#c${at})"><rect/></clipPath>`)}<rect clip-path="url(#c999)"/>`,
    ),
    false,
  ],
  [
    'wide blurs within each other',
    svg(
      `${'<g style="filter:blur(200px)">'.repeat(20)}<rect width="300" height="300"/>${'</g>'.repeat(20)}`,
    ),
    false,
  ],
  ...[
    ['in a colour', '<rect style="filter:drop-shadow(0 0 200px #123)" SIZE/>'],
    ['in inches', '<rect style="filter:blur(2in)" SIZE/>'],
    ['in letters', '<rect font-size="200" style="filter:blur(1em)" SIZE/>'],
    ['of parts that a style moves', '<rect style="transform:scale(1);filter:blur(200px)" SIZE/>'],
    ['in parts of what they blur', '<rect filter="url(#f)" SIZE/>'],
    ['of a part that is as large as its place', '<use href="#s"/>'],
  ].map(([kind, part]): [string, string, boolean] => [
    `wide blurs ${kind}`,
    svg(
      `<filter id="f" primitiveUnits="objectBoundingBox"><feGaussianBlur stdDeviation=".7"/></filter>
      <symbol id="s" viewBox="0 0 1 1"><rect width="1" height="1" style="filter:blur(.7px)"/></symbol>
      ${part!.replace('SIZE', 'width="300" height="300"').repeat(20)}`,
    ),
    false,
  ]),
  [
    'a logo with five soft lights',
    svg(
      `<filter id="f"><feGaussianBlur stdDeviation="30"/></filter>${'<circle cx="150" cy="150" r="120" filter="url(#f)"/>'.repeat(5)}`,
    ),
    true,
  ],
  [
    'small shadows of small parts that a style moves',
    svg(
      '<rect width="20" height="20" style="transform:rotate(45deg);filter:drop-shadow(0 0 2px #123)"/>'.repeat(
        20,
      ),
    ),
    true,
  ],
  [
    'a small shadow under each of many small parts',
    svg(
      `<filter id="f"><feGaussianBlur stdDeviation="2"/></filter>${steps(500, at => `<rect x="${at % 250}" width="20" height="20" filter="url(#f)"/>`)}`,
    ),
    true,
  ],
  [
    'dashes shorter than any screen shows',
    svg('<path stroke="red" stroke-dasharray=".0001" d="M0 0h300v300z"/>'),
    true,
  ],
  [
    'one style of thousands for each of thousands',
    svg(`<style>rect{${'fill:red;'.repeat(5000)}}</style>${'<rect/>'.repeat(5000)}`),
    false,
  ],
  [
    'thousands of places with one long transform',
    svg(
      `<g id="a" transform="${'scale(1)'.repeat(100_000)}"/>${'<use href="#a"/>'.repeat(10_000)}`,
    ),
    true,
  ],
  [
    'thousands of places with a long row of dashes',
    svg(`<g id="a" stroke-dasharray="${'9 '.repeat(4900)}"/>${'<use href="#a"/>'.repeat(10_000)}`),
    true,
  ],
  [
    'values of mere spaces, brackets and endless words',
    svg(
      `<style>g{fill:red${spaces}x} g${spaces}x{fill:red}</style><g fill="(${spaces.slice(0, 9000)}"/>
      <g filter="${word}" style="filter:blur(1px)"/><rect x="1${spaces}!"/><use href="#${spaces}x"/>`,
    ),
    true,
  ],
  [
    'a page of a PDF file, whose letters are outlines in their own frames',
    svg(
      `<symbol id="a"><path d="${'M0 0l5 3l-4 2z'.repeat(5)}"/></symbol><clipPath id="c"><path d="M0 0H300V300H0Z"/></clipPath>${steps(5000, at => `<g clip-path="url(#c)"><use href="#a" x="${at % 300}"/></g>`)}`,
    ),
    true,
  ],
  [
    'an outline that crosses itself all over',
    svg(`<path d="M${steps(20_000, at => `${at % 299} ${(at % 2) * 300} `)}"/>`),
    false,
  ],
  [
    'such an outline at a scale that only browsers work out',
    svg(
      `<path transform-origin="0 0" d="M${steps(20_000, at => `${at % 299} ${(at % 2) * 300} `)}"/>`,
    ),
    false,
  ],
  ...['b5', 'M1e999 0l-1e999 0'].map((mistake): [string, string, boolean] => [
    `such an outline that ends with ${mistake}, where browsers stop`,
    svg(`<path d="M${steps(20_000, at => `${at % 299} ${(at % 2) * 300} `)}${mistake}"/>`),
    false,
  ]),
  [
    'wide blurs beside a step that seems to take less than no time',
    svg(
      `<filter id="f"><feGaussianBlur stdDeviation="200"/><feConvolveMatrix order="-99 99"/></filter>${'<rect width="300" height="300" filter="url(#f)"/>'.repeat(20)}`,
    ),
    false,
  ],
  [
    'wide blurs of texts whose letters stand elsewhere than the text begins',
    svg(
      '<text y="-9000" font-size="300" style="filter:blur(200px)"><tspan y="250">large</tspan></text>'.repeat(
        20,
      ),
    ),
    false,
  ],
  ['an element with endless styles', svg(`<g style="${'fill:red;'.repeat(200_000)}"/>`), true],
  [
    'small parts behind masks as large as the drawing',
    svg(
      `<mask id="m" maskUnits="userSpaceOnUse" width="300" height="300"><rect width="300" height="300"/></mask>${'<circle r="3" mask="url(#m)"/>'.repeat(1500)}`,
    ),
    false,
  ],
  ['a text of millions of letters', svg(`<text>${'lorem '.repeat(300_000)}</text>`), false],
  [
    'a page of letters with a place each',
    svg(`<text x="${'1 '.repeat(9000)}">${'a'.repeat(9000)}</text>`),
    true,
  ],
  [
    'hundreds of such pages',
    svg(`<text x="${'1 '.repeat(90_000)}">${'a'.repeat(90_000)}</text>`),
    false,
  ],
  ['elements nested too deeply', svg(`${'<g>'.repeat(1000)}${'</g>'.repeat(1000)}`), false],
])('tells whether %s can be drawn at once', (_, source, isShown) => {
  // An exception would fail the case too: `redrawSvg` has to answer undefined even for drawings
  // that are beyond all measure.
  expect(redrawn(source) !== undefined).toBe(isShown)
})

const sign = `<symbol id="a"><path d="${'M0 0c1 0 2 1 2 2s-1 2 -2 2z'.repeat(3)}"/></symbol>`
const frame = '<clipPath id="c"><path d="M0 0H300V300H0Z"/></clipPath>'
/**
 * 80 uses with a style each in one clipped group. The plots below repeat it 64 times, which gives
 * 5120 places.
 */
const diagram = `<g clip-path="url(#c)">${steps(80, at => `<use href="#a" x="${at}" style="stroke:#123;fill-opacity:.5"/>`)}</g>`
/**
 * Twenty sweeps from x 0.5 to 19.5, each 20 corners long and one unit below the last. With its
 * start a country has 401 points, and 200 of them have 80,200.
 */
const coast = steps(400, at => `L${(at % 20) + 0.5} ${at / 20}`)

it.each([
  ['a page of text', sign + steps(4000, at => `<g><use href="#a" x="${at % 300}"/></g>`)],
  ['64 plots of 80 points', sign + frame + diagram.repeat(64)],
  [
    'a map of 200 countries',
    steps(
      200,
      at => `<path transform="translate(${at})" d="M0 0${coast}" stroke="#fff" stroke-width=".3"/>`,
    ),
  ],
  [
    'a drawing with 200 soft shadows',
    `<filter id="f"><feGaussianBlur stdDeviation="2"/></filter>${steps(200, at => `<rect x="${at}" width="40" height="40" filter="url(#f)"/>`)}`,
  ],
])('has %s take no more than half of what it may', (_, source) => {
  // A drawing that is turned down gives undefined, which fails here before any cost is compared.
  const { pointCount } = redrawn(svg(source))!
  expect(pointCount * svgCosts.point).toBeLessThan(mostOfDrawing / 2)
})

it.each([
  ['scripts', '<script>alert(1)</script><rect onclick="alert(1)"/>', '<rect/>'],
  ['animations', '<rect><set attributeName="x" to="1"/></rect>', '<rect/>'],
  ['links', '<a href="javascript:alert(1)"><rect/></a>', '<a><rect/></a>'],
  ['other drawings', '<use href="http://x.y/a.svg#a"/><image href="a.png"/>', '<use/><image/>'],
  ['fonts', '<style>@font-face{src:url(//x.y)}</style><g/>', '<g/>'],
  [
    'pictures by styles',
    '<g style="fill:image(&quot;//x.y&quot;);mask:url(//x.y#a)"/>',
    '<g style="mask:none"/>',
  ],
])('loads and runs nothing: no %s', (_, source, drawn) => {
  // Compares the whole content, so whatever else stayed would show. Elements that lose an address
  // remain, and so do the children of a link.
  expect(content(svg(source))).toBe(drawn)
})

it('has solid lines where dashes would take too long', () => {
  // Serves as source and as expected result. The triangle is 300 + 300 + 424 = 1024 units long: "4
  // 2" makes about 171 dashes of it, ".0001" about five million.
  const line = (dashes: string) =>
    `<path d="M0 0h300v300z" style="stroke:red;stroke-dasharray:${dashes}"/>`
  expect(content(svg(line('4 2')))).toBe(line('4 2'))
  expect(content(svg(line('.0001')))).toBe('<path d="M0 0h300v300z" style="stroke:red"/>')
})

it.each([
  ['wide by parts of the drawing', 'stroke-width="1%" stroke-dasharray=".003"'],
  ['wide by the letters around', 'stroke-width="1em" stroke-dasharray=".003"'],
  ['short by parts of the drawing', 'stroke-width="3" stroke-dasharray=".001%"'],
  ['short by the letters around', 'font-size=".001" stroke-width="3" stroke-dasharray="3em"'],
  ['slanted', 'style="transform:skew(0)" stroke-width="3" stroke-dasharray=".003"'],
])('has them also where its dashes are %s', (_, look) => {
  // The dashes come from the group, so their lengths must be worked out there. "3em" is 3 × .001 =
  // .003 units by the group's letters; by the path's own font size of 16 it would be 48 and seem
  // cheap. Per cent go by the view's side of 300: ".001%" is .003, and a width of "1%" is 3.
  const group = `<g stroke="red" ${look}><path font-size="16" stroke-dasharray="inherit" d="M0 0h300v300"/></g>`
  expect(content(svg(group))).not.toContain('dasharray')
})

it('has the styles that its style sheets say, the nearest last', () => {
  // For the first rectangle `g > .a` outweighs `.a`, and as `--ink` is set nowhere, blue holds.
  // The second has no group around it and stays red, since a class outweighs the later `rect`
  // rule. `!important` makes .5 win even over the element's own opacity of 1. Rules for print, for
  // hovering and for what isn't in the drawing add nothing.
  const sheet = `<![CDATA[
    /* by a program */ @import "a.css"; .a, .b { fill: red }
    g > .a { fill: var(--ink, blue) } #x .c rect { stroke: red } rect { fill: green; opacity: .5 !important }
    @media print { rect { fill: white } } .a:hover { fill: white }
  ]]>`
  const source = `<style>${sheet}</style><g><rect class="a" style="opacity:1"/></g><rect class="b c"/>`
  expect(content(svg(source))).toBe(
    '<g><rect style="fill:blue;opacity:.5"/></g><rect style="fill:red;opacity:.5"/>',
  )
})

it('has the variables of an element there and within, not beside it', () => {
  const rect = '<rect style="fill:var(--ink,blue)"/>'
  // The group's stroke is red although `--ink` is only set behind it: the order within a style
  // doesn't matter to variables.
  expect(content(svg(`<g style="stroke:var(--ink);--ink:red">${rect}</g>${rect}`))).toBe(
    '<g style="stroke:red"><rect style="fill:red"/></g><rect style="fill:blue"/>',
  )
  // `--a` leads to red by way of `--b`, which is set later. `--c` means itself and so has no
  // value, which leaves out the stroke instead of going round forever.
  const named = '--a:var(--b);--b:red;--c:var(--c)'
  expect(content(svg(`<g style="${named};fill:var(--a);stroke:var(--c)"/>`))).toBe(
    '<g style="fill:red"/>',
  )
})

it.each([
  ['ArialMT', 'ArialMT,sans-serif'],
  ["'TimesNewRomanPS-BoldMT'", "'TimesNewRomanPS-BoldMT',serif"],
  ['Arial, monospace', 'Arial, monospace'],
  ['inherit', 'inherit'],
])('draws labels in %s without that font, too', (families, drawn) => {
  // Tries each list as an attribute and as a style. A general family is only added where the list
  // has none, and not to `inherit`, which can't be part of a list.
  const source = `<text font-family="${families}">a</text><text style="font-family:${families}">b</text>`
  expect(content(svg(source))).toBe(
    `<text font-family="${drawn}">a</text><text style="font-family:${drawn}">b</text>`,
  )
})

it('reads drawings that name their namespaces by entities, and keeps the words of labels', () => {
  const source = `<!DOCTYPE svg [ <!ENTITY n "http://www.w3.org/2000/svg"> ]>
    <d:svg xmlns:d="&n;"><d:foreignObject width="60" height="20"><p xmlns="x">Go <b>on</b></p></d:foreignObject></d:svg>`
  // The label stands at the middle of its frame of 60 by 20, hence x 30 and y 10. Words from
  // nested elements are joined, and the file's own prefix `d` is gone.
  expect(content(source)).toBe(
    '<text y="10" text-anchor="middle"><tspan x="30" dy="0.35em">Go on</tspan></text>',
  )
})

it('has pictures within it, as long as they are no larger than they may be', () => {
  const image = (type: string, data: string) => `<image href="data:image/${type},${data}"/>`
  const inner = encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg"><script/><g/></svg>')
  const drawn = content(svg(image('svg+xml', inner)))!
  // The inner drawing is redrawn as well: it loses its script, keeps its group and comes back in
  // base64.
  expect(atob(/base64,([^"]*)/.exec(drawn)![1]!)).toMatch(/^<svg [^>]*><g\/><\/svg>$/)
  // Ends after width and height, so these must be enough to judge a picture by. Each takes four
  // bytes, the lowest first: the sides below are 9 and 0x4000 = 16,384.
  const bitmap = (side: string) => `BM${'%00'.repeat(12)}%28${'%00'.repeat(3)}${side}${side}`
  expect(content(svg(image('bmp', bitmap('%09%00%00%00'))))).toContain('data:image/bmp')
  // One picture that is too large turns down the whole drawing; it isn't just left out.
  expect(content(svg(image('bmp', bitmap('%00%40%00%00'))))).toBeUndefined()
})
