/*
 * Renders small Markdown texts and checks the HTML, either as a string or as elements of a page.
 * Strings serve where offsets, attributes or escapes matter, and elements where only the words or
 * the nesting do. The later tests hand the same HTML to `splitIntoPieces` and make sure that huge
 * texts are divided without losing anything. Their sizes are chosen to go past the limits, so
 * smaller ones could pass without testing them.
 */
import { describe, expect, it } from 'vitest'
import { splitIntoPieces } from './pieces.ts'
import { renderMarkdownWithOffsets } from './render-with-offsets.ts'

const render = (text: string) => renderMarkdownWithOffsets(text).html
/**
 * Joins the bold words without anything between them, and reads each only up to the next tag:
 * `**甲**和「**乙**」` gives `甲乙`. An empty string means that nothing is bold.
 */
const strongWords = (html: string) =>
  Array.from(html.matchAll(/<strong[^>]*>([^<]*)/g), ([, words]) => words).join('')
const renderPieces = (text: string) => splitIntoPieces(render(text))

describe('rendered Markdown', () => {
  // Both ends of a span count as part of it, and a block has its line break: `# Title` and its
  // break are 0-7, so `Text` begins at 8. Places are those in the text with normalized line
  // breaks, which is why `Two` is at 5 and not at 7 in the Windows case.
  it.each([
    [
      'a block after a heading',
      '# Title\nText',
      [
        ['h1', '0-7'],
        ['p', '8-11'],
      ],
    ],
    ['a definition before everything', '[a]: http://x.y\n\n# Title', [['h1', '17-23']]],
    [
      'a definition after a heading',
      '# Title\n[a]: http://x.y\nText',
      [
        ['h1', '0-7'],
        ['p', '24-27'],
      ],
    ],
    [
      'windows line breaks',
      'One\r\n\r\nTwo',
      [
        ['p', '0-2'],
        ['p', '5-7'],
      ],
    ],
    ['a table', 'a|b\n-|-\n1|2', [['table', '0-10']]],
    [
      'a numbered item behind a list that is written too far out',
      '1. A\n  - b\n2. C',
      [
        ['ol', '0-14'],
        ['li', '0-10'],
        ['ul', '1-6'],
        ['li', '1-6'],
        ['li', '11-14'],
      ],
    ],
    [
      'inner elements',
      'x *y*',
      [
        ['p', '0-4'],
        ['em', '2-4'],
      ],
    ],
    [
      "the file's own markup",
      '<div>a</div>\n\nx <b>y</b>',
      [
        ['div', '0-11'],
        ['p', '14-23'],
        ['b', '16-18'],
      ],
    ],
    [
      'an item that begins with an element',
      '- **a** b',
      [
        ['ul', '0-8'],
        ['li', '0-8'],
        ['strong', '0-4'],
      ],
    ],
  ])('tells where in the source it came from: %s', (_case, text, spans) => {
    // Finds the attribute only right behind the name of the tag, where `wrapRendererWithOffset`
    // puts it. Opening tags come in the order of the text, so an outer element is listed before
    // its inner ones.
    const found = render(text).matchAll(/<(\w+) data-om-md-offset="([\d-]+)"/g)
    expect(Array.from(found, ([, tag, span]) => [tag, span])).toEqual(spans)
  })

  // Data between two rules becomes a block of code in front of the text. The last two cases look
  // similar but must stay Markdown: one has prose between the rules, and in the other the second
  // rule makes a heading of the line above it.
  it.each([
    [
      'data above the text',
      '---\ntitle: A\nb: c\n---\n# D',
      [
        ['code', 'title: A\nb: c'],
        ['h1', 'D'],
      ],
    ],
    [
      'data below an empty line',
      '\n---\ntitle: A\n---\n# D',
      [
        ['code', 'title: A'],
        ['h1', 'D'],
      ],
    ],
    [
      'data in another script',
      '---\n标题: A\n---\n# D',
      [
        ['code', '标题: A'],
        ['h1', 'D'],
      ],
    ],
    [
      'data with a remark and an empty line',
      '---\n# By a tool\ntitle: A\n\nb: |\n  c\n\n  d\n---\nE',
      [
        ['code', '# By a tool\ntitle: A\n\nb: |\n  c\n\n  d'],
        ['p', 'E'],
      ],
    ],
    [
      'a ruled-off remark',
      '---\nNote: A\n\nB\n\n---\n',
      [
        ['p', 'Note: A'],
        ['p', 'B'],
      ],
    ],
    ['a ruled-off line', '---\nA\n---', [['h2', 'A']]],
  ])('begins with %s', (_case, text, blocks) => {
    // The `\b` keeps `<pre>` from counting as `<p>`, so a block of data is found once, by its
    // `<code>`. Code may end with a line break that says nothing here, hence `trimEnd`.
    const found = render(text).matchAll(/<(code|p|h\d)\b[^>]*>([^<]*)/g)
    expect(Array.from(found, ([, tag, content]) => [tag, content!.trimEnd()])).toEqual(blocks)
  })

  // By the usual rules, `**` behind punctuation and right before a letter closes nothing, so
  // `**标题：**内容` would show its signs. The cases with an empty result guard the other side: powers
  // and arguments such as `n!**2 + m!**2` must not turn bold.
  it.each([
    ['**标题：**内容', '标题：'],
    ['他说**「重要」**的事', '「重要」'],
    ['**단어(word)**는 굵게', '단어(word)'],
    ['**หมายเหตุ:**ข้อความ', 'หมายเหตุ:'],
    ['「**重要**」。', '重要'],
    ['**甲**和「**乙**」', '甲乙'],
    ['**Note:**text and **Why?**Because', 'Note:Why?'],
    ['**日時：**2026年、**単価:**100円', '日時：単価:'],
    ['n!**2 + m!**2', ''],
    ['**A** end.**B** and *c.**D** e*', 'ABD'],
    ['f(a,**b) and g(a,**b)', ''],
  ])('has bold words where none has a space beside it: %s', (text, bold) => {
    expect(strongWords(render(text))).toBe(bold)
  })

  it('lets long names in cells, and only there, go on in the next line', () => {
    const html = render('`maxPoolSizePerHost`\n\n|`maxPool_size.perHost`|`user_id`|\n|-|-|')
    // Takes everything up to the closing tag, as the names in cells have `<wbr>` elements within
    // them.
    const codes = html.matchAll(/<code[^>]*>(.*?)<\/code>/g)
    expect(Array.from(codes, ([, name]) => name)).toEqual([
      'maxPoolSizePerHost',
      'max<wbr>Pool_<wbr>size.<wbr>per<wbr>Host',
      'user_id',
    ])
  })

  // The ranges and `H~2~O` have single signs and stay as they are; only the pair of double ones
  // strikes something out. The match includes the opening tag with its offset, so just its end is
  // compared.
  it('strikes out what stands between two signs, and no range of numbers', () => {
    const struck = render('10~20元，30~40元，~~旧。~~新, H~2~O').match(/<del[^>]*>[^<]*/g)
    expect(struck).toEqual([expect.stringContaining('>旧。')])
  })

  it.each([
    String.raw`A \(x_1\), \(a*b*c\) and $\{1, 2\}$ or $P(A|B)$`,
    String.raw`\[ \frac{a}{b} < c \\[4pt] *d* \]`,
    '$$a*b*c$$',
    'A box of 2*3*4 cm, not 5*6*7',
    String.raw`$2 \cdot a*b*c$ and $5 = x*y*z$`,
    '$f(x) = a_1 * b_1 * c_1\n+ a_2 * b_2\n- c_2$',
    '$$\n\\begin{aligned}\na &= b \\\\\n- c\n+ [d](e)\n\\end{aligned}\n$$',
  ])('leaves formulas as they are written: %s', text => {
    // Going through a real element undoes the escapes, so the text can be compared with the source
    // sign by sign.
    const place = document.createElement('div')
    place.innerHTML = render(text)
    expect(place.textContent.trim()).toBe(text)
    // Equal text alone would not prove enough: emphasis within a formula would be an element in
    // the paragraph, and a line such as `- c` would be a list item.
    expect(place.querySelectorAll('p > *, li')).toHaveLength(0)
  })

  it('has formulas run from the left in Arabic', () => {
    const text = String.raw`- قيمة $x^2 + 1$ ثم \(a < b\) و $$a_1$$`
    // Reads the string and not the page, so `<` in a formula is still `&lt;` here.
    const formulas = Array.from(render(text).matchAll(/<bdi dir="ltr">(.*?)<\/bdi>/g), ([, a]) => a)
    expect(formulas).toEqual(['$x^2 + 1$', String.raw`\(a &lt; b\)`, '$$a_1$$'])
  })

  // If the text between two dollar signs were taken for a formula, the bold words in it would be
  // left as written. In `From $5, **now** $4 or 3$` that would cost `now`, so finding the words
  // shows that no formula was seen. The lists and tables do the same across items, cells and rows.
  it.each([
    ['**A** ($$), **B** ($$)', 'AB'],
    ['From $5, **now** $4 or 3$', 'now'],
    ['|a|b|\n|-|-|\n|$$|**c**|\n|$$|**d**|', 'cd'],
    ['Either **$15**, or 5$ more', '$15'],
    ['$HOME/a **and** $PATH', 'and'],
    [String.raw`\[**1**\], \[**first\_name**\], \(**see** below\)`, '1first_namesee'],
    ['`$a` **and** `$b$`', 'and'],
    ['The base plan costs $5, **not** 5 US$.', 'not'],
    ['- $5 off\n- **Free** delivery\n- Up to 10$', 'Free'],
    ['- $1 = 3 €\n- **Free**\n- Up to 10$', 'Free'],
    ['- $HOME_DIR\n- **Free**\n- Up to 10$', 'Free'],
    ['|a|b|\n|-|-|\n|$5|**c**, US$|\n|$HOME|**d**|\n|^end$|**e**|', 'cde'],
    ['a | b\n-|-\n$x_1 | **c**, x_2$', 'c'],
  ])('takes no prices, names or brackets for formulas: %s', (text, bold) => {
    expect(strongWords(render(text))).toBe(bold)
  })

  it('hides the settings behind a heading, and keeps its name for links', () => {
    // The offset comes before the `id`, because the heading gets its name first and the wrapper
    // then writes directly behind `<h1`.
    expect(render('# Two *words* {#two-words .unnumbered}')).toMatch(
      /^<h1 [^>]*id="two-words">Two <em[^>]*>words<\/em><\/h1>/,
    )
    // Braces that hold no name belong to the words of the heading and have to stay.
    expect(render('# {a} {-1}')).toContain('>{a} {-1}<')
  })

  it.each([
    ['> [!NOTE]\n> Text', 'note', 'Note'],
    ['> [!warning]\n>\n> Text\n> - a', 'warning', 'Warning'],
  ])('has a title for a quote that is a note: %s', (text, kind, title) => {
    const place = document.createElement('div')
    place.innerHTML = render(text)
    const alert = place.querySelector(`.markdown-alert.markdown-alert-${kind}`)!
    // The title is a paragraph of its own, put before the first one of the quote.
    const [first, second] = alert.querySelectorAll('p')
    expect([first!.textContent, second!.textContent]).toEqual([title, 'Text'])
    // The quote is turned into an alert before the offset is added, so the outer element of the
    // alert must be one that can carry it.
    expect(alert.hasAttribute('data-om-md-offset')).toBe(true)
  })

  it('leaves a tag whose name it does not know whole', () => {
    // The pattern for tags in `wrapRendererWithOffset` doesn't match a name with a hyphen. If it
    // stopped after `my`, the offset would be written into the middle of the name.
    expect(render('<my-box>x</my-box>\n')).toContain('<my-box>')
  })

  // `<first name>` is shown because `name` is no attribute that can stand without a value, while
  // `hidden` in `<p hidden>` is one and `p` is a known element. `<my-box>` counts as markup only
  // because the text ends it.
  it.each([
    ['Use List<String>, then *cd* <your-folder>', 'Use List<String>, then cd <your-folder>'],
    ['<file-name>\n\nor a <script> tag', '<file-name>or a <script> tag'],
    ['Dear <first name>, <insert date: day> is in <table name>', undefined],
    ['If a<b and c>d, or x<y and y>z', undefined],
    ['A std::vector<std::string>, Foo<T extends Bar> or <host:port>', undefined],
    ['<p hidden>a</p><details open>b</details><input disabled>', 'ab'],
    ['A <b>bold</b> <my-box>x</my-box><br>word', 'A bold xword'],
  ])('shows words in angle brackets that are no markup: %s', (text, shown = text) => {
    const place = document.createElement('div')
    place.innerHTML = render(text)
    expect(place.textContent.trim()).toBe(shown)
  })

  // Full-width punctuation and a final full stop end an address, but letters of any script and
  // brackets in pairs belong to it: `a_(b)?c=d.` loses only its last sign.
  it.each([
    ['见 https://x.cn/路径，然后', 'https://x.cn/路径'],
    ['（https://x.cn）。', 'https://x.cn'],
    ['www.x.cn。谢谢', 'www.x.cn'],
    ['See https://x.org/a_(b)?c=d.', 'https://x.org/a_(b)?c=d'],
  ])('ends an address where the text goes on: %s', (text, address) => {
    const found = render(text).match(/<a [^>]*>([^<]*)/)
    expect(found?.[1]).toBe(address)
  })

  it.each([
    ['ask a@b.org.', ['mailto:a@b.org']],
    ['react@18.2.0, vue@3.5.0-beta.1 and p@7.', []],
    ['www.x.org/2*3', ['http://www.x.org/2*3']],
    ['[new Node([line, source[, chunk[, name]]])](#new)', ['#new']],
  ])('knows what is a link: %s', (text, addresses) => {
    const found = Array.from(render(text).matchAll(/href="([^"]*)/g), ([, address]) => address)
    expect(found).toEqual(addresses)
  })

  // Strictly read, `  - b` below `1. A` is indented by two columns where three are needed, and
  // would end the numbered list. In the expected strings each item is its first letter and its
  // depth: `b2` is within one other item. The number is that of the lists which are in no item;
  // the quote case has 4, one in the quote and one each for C, d and E.
  it.each([
    ['1. A\n  - b\n    - c\n2. D', 'A1 b2 c3 D1', 1],
    ['9. A\n   - b\n10. C\n   - d\n11. E', 'A1 b2 C1 d2 E1', 1],
    ['1. A\n  1. b\n  2. c\n2. D\n\n  - e\n\n3. F', 'A1 b2 c2 D1 e2 F1', 1],
    ['> 1. A\n>   * b\n\n1. C\n- d\n2. E', 'A1 b2 C1 d1 E1', 4],
    ['1. A\n\nB\n\n  - c', 'A1 c1', 2],
  ])('has a list below the numbered item that it is written under: %s', (text, levels, lists) => {
    const place = document.createElement('div')
    place.innerHTML = render(text)
    // Counts the item itself and every item around it, so an outermost one has 1 and `null` ends
    // the count with 0.
    const levelOf = (item: Element | null): number =>
      item ? 1 + levelOf(item.parentElement!.closest('li')) : 0
    const items = [...place.querySelectorAll('li')]
    expect(items.map(item => item.textContent.trim()[0]! + levelOf(item)).join(' ')).toBe(levels)
    expect(place.querySelectorAll('ol:not(li *), ul:not(li *)')).toHaveLength(lists)
  })

  it('has footnotes as they are written, each in a line, also those that are mere addresses', () => {
    const text = 'A[^1][^2]\n\n[^1]: https://x.org/a\n[^2]: https://x.org/b\n[^3]: *B*'
    const place = document.createElement('div')
    place.innerHTML = render(text)
    expect(place.textContent.trim()).toBe(text.replace('\n\n', '\n').replaceAll('*', ''))
    // Three footnotes, one below the other, need two breaks.
    expect(place.querySelectorAll('br')).toHaveLength(2)
  })

  it('opens links in a window that learns nothing of this one', () => {
    expect(render('[a](http://x.y)')).toContain(
      '<a data-om-md-offset="0-14" target="_blank" rel="noreferrer noopener" href="http://x.y">',
    )
  })

  it('comes in pieces that keep together what the file encloses', () => {
    // 30 characters, 1500 times: each of the three parts has 45,000, and only the outer two may be
    // cut freely.
    const paragraphs = 'Some words that make a line.\n\n'.repeat(1500)
    const enclosed = `<details>\n\n${paragraphs}\n\n</details>\n\n`
    const pieces = renderPieces(`${paragraphs}${enclosed}${paragraphs}`)
    expect(pieces.length).toBeGreaterThan(3)
    // The words within `<details>` are Markdown of their own, so its opening and closing tags
    // reach the renderer apart and only the division can keep them together.
    const opening = pieces.findIndex(piece => piece.includes('<details'))
    expect(pieces[opening]).toContain('</details>')
  })

  it('has a huge table go on in further ones', () => {
    const rows = Array.from({ length: 20_000 }, (_, index) => `| ${index} | some cell |\n`)
    const pieces = renderPieces(`| a | b |\n|---|---|\n${rows.join('')}`)
    expect(pieces.length).toBeGreaterThan(1)
    // Each further table has to repeat the head, or its columns would have no names.
    expect(pieces.every(piece => piece.includes('<th>a</th>'))).toBe(true)
    // Only first cells hold nothing but digits, so this counts rows: none lost and none doubled.
    expect(pieces.join('').match(/<td>\d+<\/td>/g)).toHaveLength(20_000)
  })

  // The first number comes from `start`, where 0 must not pass for a missing one, or from the
  // `value` of the first item.
  it.each([
    ['start="5"', '', 5],
    ['start="0"', '', 0],
    ['', ' value="7"', 7],
  ])('has a huge element of the file go on where it was cut: %s%s', (start, value, first) => {
    const items = Array.from({ length: 20_000 }, (_, index) => `<li>${index + first}</li>\n`)
    // A string as the pattern replaces just the first item, so the others have to count on from
    // it.
    const list = items.join('').replace('<li', `<li${value}`)
    const pieces = renderPieces(`<div class="a"><ol ${start}>\n${list}</ol>`)
    expect(pieces.length).toBeGreaterThan(1)
    for (const piece of pieces.slice(1)) {
      // `\1` asks for the same number twice: the `start` of the list that goes on must be what its
      // first item says. The enclosing `<div>` is opened again too.
      expect(piece).toMatch(/^<div[^>]* class="a"><ol start="(\d+)"[^>]*>\s*<li>\1</)
    }
    expect(pieces.join('').match(/<li/g)).toHaveLength(20_000)
  })

  it('has small cells, items that name their numbers, and fields go on in further ones', () => {
    // Cells, rows and items here leave out their closing tags, as HTML allows, so a division can't
    // rely on them.
    const table = `<table>${'<tr><td>a<td>b'.repeat(5000)}</table>`
    expect(renderPieces(table).length).toBeGreaterThan(1)
    // These are only 39,000 characters, 13 for each item, and still have to make six pieces or
    // more.
    const list = `<ol>${'<li value=7>a'.repeat(3000)}</ol>`
    expect(renderPieces(list).length).toBeGreaterThan(5)
    expect(renderPieces('<input type=date> '.repeat(3000)).length).toBeGreaterThan(5)
  })

  // 200 levels are more than is kept as nested elements or not; either way, the word at the very
  // bottom must be there.
  it.each([
    ['quotes', `${'>'.repeat(200)} end`],
    ['lists', `${'- '.repeat(200)}end`],
    ['emphasis', `${'*a '.repeat(200)}end${'*'.repeat(200)}`],
  ])('loses nothing of %s that are nested too deep', (_kind, text) => {
    expect(render(text)).toContain('end')
  })

  // Markdown fills short rows up to the width of the head: 900 columns and 5000 rows would make
  // 4.5 million cells from a small text.
  it('adds no more cells to short rows than a browser can lay out', () => {
    const html = render(`${'a|'.repeat(900)}\n${'-|'.repeat(900)}\n${'b|\n'.repeat(5000)}`)
    expect(html.match(/<td/g)!.length).toBeLessThan(130_000)
    // At least, not exactly, because names such as `table` have a `b` too.
    expect(html.match(/b/g)!.length).toBeGreaterThanOrEqual(5000)
  })

  // Written out each time, 100 uses of half a million characters would be 50 million.
  it('repeats a long address only so often, and never loses the words', () => {
    const html = render(`[a]: http://x.y/${'z'.repeat(500_000)}\n\n${'[a] ![a] '.repeat(50)}`)
    expect(html.length).toBeLessThan(3_000_000)
    // Matches the word as the text of a link, as an `alt` or as plain words, since those past the
    // limit have no address. 50 links and 50 pictures make 100.
    expect(html.match(/(?<=>| |")a(?=<| |")/g)).toHaveLength(100)
  })

  it('comes in pieces even if the text is one line', () => {
    const pieces = renderPieces('word '.repeat(100_000))
    expect(pieces.length).toBeGreaterThan(3)
    expect(pieces.join('').match(/word/g)).toHaveLength(100_000)
  })

  it('comes in pieces of whole characters even if the text is one word', () => {
    // Each sign takes two units of UTF-16. The `a` moves them all by one, so a cut at an even
    // place would go through the middle of a sign.
    const pieces = renderPieces(`a${'😀'.repeat(200_000)}`)
    expect(pieces.length).toBeGreaterThan(1)
    // With the flag, halves match only where they stand alone.
    expect(pieces.join('|')).not.toMatch(/[\ud800-\udfff]/u)
  })
})
