/*
 * Hands HTML to `sanitizeMarkdown` and looks at what is left of it, mostly as a string. Where
 * pictures matter, `loadTextPictures` has to run first, since its result is passed on to the
 * sanitizer, which then answers at once. The tests cover what may run or load, what would keep a
 * browser busy for too long, and how lines, directions and links are set. Many come in pairs, with
 * one input below a limit that stays unchanged and one above it.
 */
import { describe, expect, it, vi } from 'vitest'
import { dataUrl } from '#common/pictures/data-address.ts'
import { loadTextPictures } from './loads.ts'
import { sanitizeMarkdown } from './sanitize.ts'
import type { TextPictures } from './text-pictures.ts'

/**
 * The result is a tree, so it is put in a box and written out again. Expected strings therefore
 * have the browser's way of writing, such as quotes around each value.
 */
function sanitized(html: string, pictures?: TextPictures): string {
  const box = document.createElement('div')
  box.append(sanitizeMarkdown(html, pictures))
  return box.innerHTML
}

const loadPictures = (html: string) => loadTextPictures([html], new AbortController().signal)

/** A large picture with hardly any bytes. */
async function makeLargePicture(): Promise<string> {
  const canvas = new OffscreenCanvas(6000, 1000)
  canvas.getContext('2d')!.fillRect(0, 0, 6000, 1000)
  const blob = await canvas.convertToBlob({ type: 'image/webp' })
  return dataUrl(new Uint8Array(await blob.arrayBuffer()), blob.type)
}

/** Six parts, each of which shows the one before ten times. */
function endlessSvg(): string {
  // `a6` shows the path 10 × 10 × 10 × 10 × 10 × 10 times, a million, although only 60 `use`
  // elements are written.
  const uses = (id: number) => `<use href="#a${id}"/>`.repeat(10)
  const parts = [1, 2, 3, 4, 5, 6].map(id => `<g id="a${id}">${uses(id - 1)}</g>`)
  return `<svg xmlns="http://www.w3.org/2000/svg"><path id="a0"/>${parts.join('')}</svg>`
}

describe("a file's own markup", () => {
  // Some elements go with all they hold, such as scripts and style sheets; of others, such as
  // forms and films, the words and harmless elements within stay.
  it.each([
    ['script', 'a<script>alert(1)</script>', 'a'],
    ['handlers', '<hr onclick="alert(1)">', '<hr>'],
    ['script links', '<a href="javascript:alert(1)">x</a>', '<a>x</a>'],
    ['style sheets', '<b>x</b><style>.fbar { display: none }</style>', '<b>x</b>'],
    ['forms', '<form action="//x.y"><b>x</b></form>', '<b>x</b>'],
    ['password fields', '<input type="password">', '<input type="hidden">'],
    ['sounds and films', 'a <audio>b <video><b onclick="c">d</b></video> e', 'a b <b>d</b> e'],
    ['moving texts', '<marquee>x</marquee><blink>y</blink>', 'xy'],
    [
      'blurs',
      '<b style="filter: blur(9px); text-shadow: 0 0 9px red; color: red;">x</b>',
      '<b style="color: red;">x</b>',
    ],
  ])('loses its %s', (_what, html, safe) => {
    expect(sanitized(html)).toBe(safe)
  })

  // The comment has to go without taking the words around it along, and `&lt;` must still be
  // escaped when the text is written out.
  it('keeps a text with a comment beside a sign that could begin an element', () => {
    expect(sanitized('<p>A price &lt;50 <!-- b -->c</p>')).toBe(
      '<p dir="auto">A price &lt;50 c</p>',
    )
  })

  it.each([
    ['<pre>', '</pre>', '\n'],
    ['<table><tbody><tr><td>', '</td></tr></tbody></table>', ' '],
    ['<p style="white-space: nowrap;">', '</p>', ''],
  ])('wraps lines in %s only where nobody would scroll to their end', (opening, closing, end) => {
    // The limit lies between 9000 and 11,000 characters. The space or line break at the end must
    // not keep a long line from being recognized.
    const text = (length: number) => `${opening}${'x'.repeat(length)}${end}${closing}`
    expect(sanitized(text(9000))).not.toContain('overflow-wrap')
    expect(sanitized(text(11_000))).toContain('overflow-wrap: anywhere')
  })

  // Three signs ask for 3em and nine for no more than 4em. `5 时` and `Ann` need no room set aside.
  it('keeps room for a word in the columns of East Asian tables', () => {
    const cells = ['负责人', '支持手机验证码登录', '5 时', 'Ann'].map(text => `<td>${text}</td>`)
    const safe = sanitizeMarkdown(`<table><tr>${cells.join('')}</tr></table>`)
    const widths = Array.from(safe.querySelectorAll('td'), cell => cell.style.minWidth)
    expect(widths).toEqual(['3em', '4em', '', ''])
  })

  // Besides plain addresses, these have ones that only show once CSS is read: `u\72l` is `url`, as
  // `\72` is an escaped `r`, and a custom property can carry an address to where it is used.
  it.each([
    '<img src="a.png">',
    '<img src="http:a.png" srcset="/a.png 2x">',
    `<img src="${location.origin}/a.png">`,
    '<picture><source srcset="http://x.y/a.png"></picture>',
    '<p style="background: u\\72l(//x.y/a.png)">a</p>',
    '<p style="--a: u\\72l(//x.y/a.png); background: var(--a)">a</p>',
    '<p style="background: var(--a, url(//x.y/a.png))">a</p>',
    '<p style="background: image-set(\'//x.y/a.png\' 1x)">a</p>',
    '<video src="//x.y/a" poster="//x.y/a.png"></video><audio src="//x.y/a"></audio>',
    '<svg><image href="//x.y/a.png"/><path fill="url(//x.y/a.svg#a)" mask="u\\72l(//x.y/a.svg#a)"/></svg>',
    '<table background="//x.y/a.png"><tr><td background="//x.y/a.png">a</td></tr></table>',
    '<input type="image" src="//x.y/a.png">',
    '<a href="log-out">a</a>',
  ])('loads nothing by %s', html => {
    // Two harmless remains are taken out first: a full web address whose host is `a.png`, and the
    // name of a picture as its `alt`.
    const left = sanitized(html).replaceAll(/ (?:src="http:\/\/a.png\/"|alt="a.png")/g, '')
    expect(left).not.toMatch(/x\.y|a\.png|log-out/)
  })

  it('has words in the place of pictures that can not be had, or else their names', () => {
    const html = '<img src="docs/a%20b.png?c"><img src="a.png" alt="Words">'
    // The name is the last part of the path, decoded and without its query; an `alt` of the file's
    // own goes before it.
    expect(sanitized(html)).toBe('<img alt="a b.png"><img alt="Words">')
  })

  it('has pictures from the web', () => {
    expect(sanitized('<img src="https://x.y/a.png">')).toContain('src="https://x.y/a.png"')
  })

  // The name `a` becomes `i0` in the gradient and in the `fill` that refers to it, or the path
  // would lose its colour. The handler goes, and the label is kept as `alt`.
  it('has drawings in its text as pictures', async () => {
    const gradient = '<linearGradient id="a"><stop stop-color="red"/></linearGradient>'
    const html = `a<svg width="9" height="9" aria-label="Dot">${gradient}<path onclick="b" fill="url(#a)"/></svg>c`
    const pictures = await loadPictures(html)
    // Matches from the first letter to the last, so nothing of the drawing may be left outside the
    // picture.
    const [, label, data] = /^a<img alt="(\w+)" src="data:image\/svg\+xml;base64,([^"]+)">c$/.exec(
      sanitized(html, pictures),
    )!
    expect(label).toBe('Dot')
    expect(atob(data!)).toMatch(
      / width="9" height="9"><linearGradient id="i0">.*<path fill="url\(#i0\)"\/>/,
    )
  })

  it('has a sign in the place of a picture with too many points', async () => {
    const side = '%00%40%00%00'
    const html = `<img src="data:image/bmp,BM${'%00'.repeat(12)}%28%00%00%00${side}${side}">`
    const pictures = await loadPictures(html)
    const [, data] = /src="data:image\/svg\+xml;base64,([^"]+)"/.exec(sanitized(html, pictures))!
    // The sign is an SVG, so its words can be read here: it tells the size.
    expect(atob(data!)).toContain('16384')
  })

  it('leaves room for a large picture with hardly any bytes until a smaller one is made of it', async () => {
    const address = await makeLargePicture()
    const pictures = await loadPictures(address)
    // The element itself is taken out and kept, because its `src` changes later on.
    const picture = document.adoptNode(
      sanitizeMarkdown(`<img src="${address}">`, pictures).querySelector('img')!,
    )
    // Reads `src` anew each time, as `waitFor` asks until the drawing has changed.
    const drawing = () => atob(picture.src.split(',')[1]!)
    // At first the drawing is empty but has the full size, so the text doesn't move when the
    // picture comes.
    expect(drawing()).toMatch(/ width="6000" height="1000" [^>]+><\/svg>$/)
    await vi.waitFor(() => expect(drawing()).toMatch(/ width="6000" height="1000" .*<image /))
    // The outer drawing says 6000 either way, so the picture within it is loaded alone to learn
    // its real width.
    picture.src = /href="(data:[^"]+)"/.exec(drawing())![1]!
    await picture.decode()
    expect(picture.naturalWidth).toBeLessThan(5000)
  })

  it('has no more pictures made smaller once the text has been left', async () => {
    const address = await makeLargePicture()
    const text = new AbortController()
    const pictures = await loadTextPictures([address], text.signal)
    const startWorker = vi.spyOn(window, 'Worker')
    sanitizeMarkdown(`<img src="${address}">`, pictures)
    text.abort()
    // One frame is the time in which a worker could have started after all. The text is left right
    // after the call, so `sanitizeMarkdown` must not start one itself.
    await new Promise(requestAnimationFrame)
    expect(startWorker).not.toHaveBeenCalled()
    startWorker.mockRestore()
  })

  it.each([
    ['a small one', '<svg xmlns="http://www.w3.org/2000/svg"><path/></svg>', true],
    ['one that is drawn a million times', endlessSvg(), false],
  ])('has drawings of its own as pictures: %s', async (_which, svg, isShown) => {
    // The same drawing in both ways of writing data, as its cost has to be noticed in either.
    for (const data of [`,${encodeURIComponent(svg)}`, `;base64,${btoa(svg)}`]) {
      const html = `<img src="data:image/svg+xml${data}">`
      const pictures = await loadPictures(html)
      expect(sanitized(html, pictures).includes('src')).toBe(isShown)
    }
  })

  // Each copy draws 2100 rectangles: 100 in the group itself and 2000 by its 20 uses. With 50
  // copies that would be 105,000, so only a few keep their `src`.
  it('draws a picture again only so often where that takes long', async () => {
    const rects = `<g id="a">${'<rect width="9" height="9"/>'.repeat(100)}</g>`
    const uses = '<use href="#a"/>'.repeat(20)
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9">${rects}${uses}</svg>`
    const picture = `<img src="data:image/svg+xml;base64,${btoa(svg)}">`
    const pictures = await loadPictures(picture)
    const count = sanitized(picture.repeat(50), pictures).split('src=').length - 1
    expect(count).toBeGreaterThan(2)
    expect(count).toBeLessThan(10)
  })

  // `%FF` alone is no valid UTF-8, and `decodeURIComponent` throws on such text. The picture loses
  // its data, and the words behind it must still come.
  it('may hold a picture that nobody can read', () => {
    expect(sanitized('<img src="data:image/svg+xml,%FF">a')).toBe('<img>a')
  })

  it('keeps small spans of cells, and none that cover millions', () => {
    const row = '<table><tbody><tr><td colspan="2">a</td></tr></tbody></table>'
    expect(sanitized(row)).toBe(row.replace('<table', '<table dir="auto"'))
    // 1000 columns by 65,534 rows would be over 65 million places for a single cell, so both spans
    // go.
    expect(sanitized(row.replace('"2"', '"1000" rowspan="65534"'))).not.toContain('span')
  })

  it('offers no more choices than a browser styles in no time', () => {
    const count = (choices: number) =>
      sanitized(`<select>${'<option>a</option>'.repeat(choices)}</select>`.repeat(3)).match(
        /<option/g,
      )
    // The limit of 1000 is for all lists together: 3 × 300 fit, while 3 × 400 lose 200.
    expect(count(300)).toHaveLength(900)
    expect(count(400)).toHaveLength(1000)
  })

  it('has fields for dates and files, but further ones of a long row as plain text', () => {
    const field = '<input type="date" value="2020-01-02">'
    const fields = sanitized(field.repeat(500))
    // Only the two ends are checked: the first three stay fields for dates and the last 400 are
    // plain, and the change may come anywhere between.
    expect(fields).toMatch(new RegExp(`^(${field}){3}`))
    expect(fields).toMatch(/(<input type="text" value="2020-01-02">){400}$/)
  })

  // The two signs begin and end a part that runs from the right. Where there are too many, all of
  // them go and not just those past a limit, so no pair is left half open.
  it('turns where signs say so, but not thousands of times', () => {
    const name = 'a \u2067b\u2069 '
    expect(sanitized(name.repeat(100))).toBe(name.repeat(100))
    expect(sanitized(name.repeat(5000))).toBe('a b '.repeat(5000))
  })

  it('has no more marks over a letter than any script', () => {
    // One mark is written as it is and 500 as character references, so they can only be counted
    // once the HTML is read. 30 of the 501 stay.
    expect(sanitized(`a\u0301${'&#769;'.repeat(500)}b`)).toBe(`a${'\u0301'.repeat(30)}b`)
  })

  // The syllable has four code units: two consonants, the sign that joins them and a vowel sign. A
  // line may begin with either consonant, but never with one of the signs.
  it('lets lines end within endless words, but not within a letter', () => {
    const word = (count: number) => `<b>${'क्षि'.repeat(count)}</b>`
    const parts = sanitized(word(1000)).split('<wbr>')
    expect(parts.length).toBeGreaterThan(10)
    // Taking out the breaks must give the word back unchanged.
    expect(parts.join('')).toBe(word(1000))
    for (const one of parts.slice(1)) expect(one).toMatch(/^[कष]/)
    expect(sanitized(word(100))).toBe(word(100))
  })

  it('has a dictionary say where lines end in scripts without spaces, if nothing else does', () => {
    const word = 'ภาษา'
    const text = (between: string) => `<b>${word}</b>${between}`.repeat(1000)
    const parts = sanitized(text(`*${word}`)).split('<wbr>')
    expect(parts.length).toBeGreaterThan(20)
    expect(parts.join('')).toBe(text(`*${word}`))
    // Each part has to end with a whole word, the asterisk or a tag; any other end would be a cut
    // within a word.
    for (const part of parts) expect(part).toMatch(/(?:^|ภาษา|[*>])$/)
    // A space, a `<br>` or a Chinese sign lets lines end by itself, so nothing is added.
    for (const between of [' ', '<br>', '字']) {
      expect(sanitized(text(between))).toBe(text(between))
    }
  })

  it('has long runs of spaces only where they are seen', () => {
    const spaces = ' '.repeat(1000)
    // Spaces that follow a line break vanish, and the other runs shrink to one space each.
    expect(sanitized(`<p>a${spaces}b\n${spaces}<b>${spaces}c</b></p>`)).toBe(
      '<p dir="auto">a b\n<b> c</b></p>',
    )
    for (const name of ['pre', 'code', 'i style="white-space: pre-wrap;"']) {
      // The third name carries a style, which the closing tag must not have.
      const kept = `<${name}>a${spaces}<b>b${spaces}c</b></${name.split(' ')[0]}>`
      expect(sanitized(kept)).toBe(kept)
    }
  })

  it('opens its links in a window of their own', () => {
    expect(sanitized('<a href="http://x.y">x</a>')).toBe(
      '<a href="http://x.y" target="_blank" rel="noreferrer noopener">x</a>',
    )
  })

  it('is set from the right in Arabic and Hebrew, unless it says otherwise', () => {
    // Only the outermost element gets a direction, as those within inherit it.
    expect(sanitized('<ul><li><p>שלום</p></li></ul><p dir="ltr">x</p>')).toBe(
      '<ul dir="rtl"><li><p>שלום</p></li></ul><p dir="ltr">x</p>',
    )
  })

  // In the first list three Hebrew words outweigh `React`, but only if the code isn't counted:
  // with `let a = b` there would be more Latin ones. The last list has three words of each, and a
  // tie is left to `auto`, which goes by the first letter.
  it.each([
    ['rtl', '<li>React – ספרייה לממשקים</li><li><code>let a = b</code> משתנה</li>'],
    ['auto', '<li>שלום: a word for hello</li>'],
    ['auto', '<li>Hello: שלום</li><li>Good day: יום טוב</li>'],
  ])('has lists by most of their words or the first one: %s', (direction, items) => {
    const [list] = sanitizeMarkdown(`<ul>${items}</ul>`).children
    expect(list!.getAttribute('dir')).toBe(direction)
  })

  it('has code from the left amid Arabic and Hebrew, but not words of theirs that are marked as code', () => {
    const sentence = (code: string) => `<p dir="auto">נתיב ${code} כאן</p>`
    // The third one holds a Hebrew word, but its quotes and `.length` make it code, unlike `5
    // ימים` below.
    for (const code of ['/babies/{id}', '-5', '"שלום".length']) {
      expect(sanitized(sentence(`<code>${code}</code>`))).toBe(
        sentence(`<code dir="ltr">${code}</code>`),
      )
    }
    const words = sentence('<code>5 ימים</code>')
    expect(sanitized(words)).toBe(words)
  })

  // Browsers make elements with an `id` reachable as properties of `window`, so an unchanged `OM`
  // could stand in for a variable of that name.
  it("can't name an element like a global of the page", () => {
    expect(sanitized('<b id="OM">x</b>')).toBe('<b id="user-content-OM">x</b>')
  })
})
