/*
 * Builds a small text document, and reads it, or the small deck or workbook, through the same
 * readers as a real file. `makers` picks the builder by kind, `readerFor` finds the reader for the
 * package, and `runInSlices` goes through the reading with `isIdle` at hand. The XML of the text
 * is put together from constants; only the references to header and footer are filled in for each
 * file, as their ids come from the package.
 */
import type { OfficeKind } from '#common/files/office-endings.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import { BuiltDocument, documentPart } from './container/built-document.ts'
import { ReadingBudget } from './container/reading-budget.ts'
import { FileImages } from './images/file-images.ts'
import { readerFor } from './package-readers.ts'
import type { OfficePayload } from './reading.ts'
import { makeUsualWorkbook } from './rehearsal-sheet.ts'
import { makeUsualDeck } from './rehearsal-slide.ts'
import { parseXml } from './xml/parse-xml.ts'
import { elements } from './xml/xml-element.ts'

/*
 * Code takes several times as long when it runs for the first time. So a small text that has what most texts have is
 * read before there is a file, and then a small deck and workbook.
 */

const paragraph = (text: string, look = '') =>
  `<w:p><w:pPr>${look}</w:pPr><w:r><w:t xml:space="preserve">${text} </w:t></w:r><w:r><w:rPr><w:b/><w:i/><w:color w:val="333333"/><w:sz w:val="24"/></w:rPr><w:t>${text}</w:t></w:r></w:p>`

const cell = `<w:tc><w:tcPr><w:tcW w:w="3000" w:type="dxa"/><w:shd w:val="clear" w:fill="EEEEEE"/></w:tcPr>${paragraph('cell')}</w:tc>`

/**
 * Spans both columns of the grid: 3000 + 3000 = 6000, in twentieths of a point.
 */
const joinedCell = `<w:tc><w:tcPr><w:tcW w:w="6000" w:type="dxa"/><w:gridSpan w:val="2"/></w:tcPr>${paragraph('cells')}</w:tc>`

/**
 * The hanging indent takes back the left one, 360 - 360 = 0, so the first line begins at the
 * margin. The tab at 8000 lies within the 11906 - 2 * 1440 = 9026 that the page has between its
 * margins.
 */
const spaced =
  '<w:tabs><w:tab w:val="right" w:leader="dot" w:pos="8000"/></w:tabs><w:spacing w:before="120" w:line="360" w:lineRule="auto"/><w:ind w:left="360" w:hanging="360"/>'

const run = (font: string, look: string, content: string) =>
  `<w:r><w:rPr><w:rFonts w:ascii="${font}" w:hAnsi="${font}"/>${look}</w:rPr>${content}</w:r>`

/**
 * The link leads to the bookmark `a` in this same paragraph, so the two names have to agree.
 */
const centered = `<w:p><w:pPr><w:jc w:val="center"/></w:pPr><w:bookmarkStart w:id="1" w:name="a"/>
${run('Times New Roman', '<w:u w:val="single"/><w:sz w:val="24"/>', '<w:t>Left</w:t><w:tab/><w:t>right</w:t><w:br/><w:t>below</w:t>')}
<w:bookmarkEnd w:id="1"/><w:hyperlink w:anchor="a">${run('Arial', '<w:vertAlign w:val="superscript"/>', '<w:t>1</w:t>')}</w:hyperlink></w:p>`

const sides = ['top', 'left', 'bottom', 'right', 'insideH', 'insideV']
const lines = sides.map(side => `<w:${side} w:val="single" w:sz="4" w:color="auto"/>`).join('')

const text = (pageTexts: string) => `<w:body>
${paragraph('Heading', '<w:pStyle w:val="Heading1"/>')}
${paragraph('Words that fill more than a line of the page. '.repeat(4), '<w:jc w:val="both"/>')}
${paragraph('Item', '<w:numPr><w:ilvl w:val="0"/><w:numId w:val="1"/></w:numPr>')}
<w:tbl><w:tblPr><w:tblW w:w="6000" w:type="dxa"/><w:tblBorders>${lines}</w:tblBorders></w:tblPr>
<w:tblGrid><w:gridCol w:w="3000"/><w:gridCol w:w="3000"/></w:tblGrid><w:tr>${joinedCell}</w:tr><w:tr>${cell}${cell}</w:tr></w:tbl>
${paragraph('Name:\u00a0', spaced)}
${centered}
<w:sectPr>${pageTexts}<w:pgSz w:w="11906" w:h="16838"/><w:pgMar w:top="1440" w:right="1440" w:bottom="1440" w:left="1440"/></w:sectPr>
</w:body>`

/**
 * Sizes are in half points: 22 is 11 pt for the text in general, 32 is 16 pt for the heading. The
 * first paragraph of `text` refers to `Heading1` by its id.
 */
const styles = `<w:styles><w:docDefaults><w:rPrDefault><w:rPr><w:rFonts w:ascii="Calibri" w:hAnsi="Calibri"/><w:sz w:val="22"/></w:rPr></w:rPrDefault></w:docDefaults>
<w:style w:type="paragraph" w:default="1" w:styleId="Normal"><w:name w:val="Normal"/><w:pPr><w:spacing w:after="160" w:line="259" w:lineRule="auto"/></w:pPr></w:style>
<w:style w:type="paragraph" w:styleId="Heading1"><w:name w:val="heading 1"/><w:basedOn w:val="Normal"/><w:pPr><w:keepNext/><w:outlineLvl w:val="0"/></w:pPr><w:rPr><w:sz w:val="32"/></w:rPr></w:style></w:styles>`

/**
 * The item in `text` names `numId` 1, which leads to the abstract list 0, whose level 0 writes
 * "1." before it.
 */
const numbering = `<w:numbering><w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:start w:val="1"/><w:numFmt w:val="decimal"/><w:lvlText w:val="%1."/><w:lvlJc w:val="left"/><w:pPr><w:ind w:left="720" w:hanging="360"/></w:pPr></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num></w:numbering>`

function makeUsualText(budget: ReadingBudget): BuiltDocument {
  const file = new BuiltDocument(budget)
  const parse = (xml: string) => parseXml(new TextEncoder().encode(xml))
  const pageNumber = parse(
    '<w:p><w:pPr><w:jc w:val="right"/></w:pPr><w:fldSimple w:instr=" PAGE "><w:r><w:t>1</w:t></w:r></w:fldSimple></w:p>',
  )
  // Header and footer have to be added before the text, whose `w:sectPr` refers to them by the ids
  // that `addPageText` returns.
  const pageTexts = (['header', 'footer'] as const).map(kind => {
    const id = file.addPageText(kind, [pageNumber], documentPart(kind))
    return `<w:${kind}Reference w:type="default" r:id="${id}"/>`
  })
  file.addText(elements(parse(text(pageTexts.join('')))))
  file.addBeside('styles', parse(styles))
  file.addBeside('numbering', parse(numbering))
  return file
}

/**
 * Each builder takes a budget and returns a package for `readerFor`. A further `OfficeKind` needs
 * an entry here.
 */
const makers = { docx: makeUsualText, pptx: makeUsualDeck, xlsx: makeUsualWorkbook }

/** What the reader makes of a small file; null once a real file needs the time. */
export async function readUsualFile(
  kind: OfficeKind,
  isIdle: () => boolean,
): Promise<OfficePayload | null> {
  const budget = new ReadingBudget(() => {})
  const file = makers[kind](budget)
  const read = await readerFor(file).load()
  // No watcher is passed, so the reader gives only the whole and nothing ahead.
  return runInSlices(read(file, new FileImages(file)), isIdle)
}
