/*
 * Opens small workbooks in a single XML file and converts them with the xlsx converter, so what is
 * compared has passed through both the rewriting into modern parts and the reading of these. The
 * first case covers values, places, hidden rows and sheets, joined cells and links; the second
 * covers the looks of cells that lie under joined ones.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../container/reading-budget.ts'
import { FileImages } from '../images/file-images.ts'
import { openOfficeFile } from '../open-office-file.ts'
import { convertXlsx } from '../xlsx/convert-xlsx.ts'

/**
 * The file counts rows and columns from 1 and leaves out places that follow on, while the cells
 * expected below are counted from 0. The second cell of the first row lands in column 2, because
 * the joined ones before it take 0 and 1. The row with index 3 and span 1 stands for rows 2 and 3.
 */
const book = `<?xml version="1.0"?>
<Workbook xmlns="urn:schemas-microsoft-com:office:spreadsheet" xmlns:x="urn:schemas-microsoft-com:office:excel"
 xmlns:ss="urn:schemas-microsoft-com:office:spreadsheet">
 <Styles>
  <Style ss:ID="Default"><Font ss:FontName="Arial"/></Style>
  <Style ss:ID="Money" ss:Name="Money"><NumberFormat ss:Format="Standard"/></Style>
  <Style ss:ID="Total" ss:Parent="Money"><Font ss:Bold="1"/></Style>
 </Styles>
 <Worksheet ss:Name="Orders">
  <Table>
   <Column ss:Index="2" ss:Width="120"/>
   <Row><Cell ss:MergeAcross="1"><Data ss:Type="String">A &amp; B</Data></Cell><Cell><Data ss:Type="Number">7</Data></Cell></Row>
   <Row ss:Index="3" ss:Hidden="1" ss:Span="1"/>
   <Row ss:Index="7"><Cell ss:Index="3" ss:StyleID="Total"><Data ss:Type="Number">1234.5</Data></Cell></Row>
   <Row><Cell><Data ss:Type="DateTime">2024-05-17T00:00:00.000</Data></Cell><Cell ss:HRef="https://a.example/"><ss:Data ss:Type="String" xmlns="http://www.w3.org/TR/REC-html40">so <B>bold</B></ss:Data></Cell><Cell><Data ss:Type="DateTime">1899-12-31T06:00:00.000</Data></Cell></Row>
  </Table>
 </Worksheet>
 <Worksheet ss:Name="Old"><Table/><x:WorksheetOptions><x:Visible>SheetHidden</x:Visible></x:WorksheetOptions></Worksheet>
 <Worksheet ss:Name="Lists"><Table/><x:WorksheetOptions><x:Visible>SheetVeryHidden</x:Visible></x:WorksheetOptions></Worksheet>
</Workbook>`

it('reads a workbook in a single XML file', async () => {
  const file = await openOfficeFile(new TextEncoder().encode(book), new ReadingBudget(), 'xls')
  const { content } = convertXlsx(file, new FileImages(file))
  // 45429 is the day number of 17 May 2024, while six in the morning on 31 December 1899 becomes
  // the plain number 0.25, a quarter of a day.
  expect(content).toMatchObject({
    index: {
      sheets: {
        sh_1: { title: 'Orders' },
        sh_2: { title: 'Old', hidden: true },
        sh_3: { title: 'Lists', hidden: true },
      },
    },
    sh_1: {
      rows: { 2: { hidden: true }, 3: { hidden: true } },
      mergeCells: [[0, 0, 0, 1]],
      hyperlinks: [{ row: 7, col: 1, location: 'https://a.example/' }],
      cells: {
        0: { 0: { v: 'A & B' }, 2: { v: 7 } },
        6: { 2: { v: 1234.5 } },
        7: { 0: { v: 45429 }, 1: { v: 'so bold' }, 2: { v: 0.25 } },
      },
    },
  })
})

it('has the lines of joined cells on all sides of them', async () => {
  const line = (side: string) => `<Border ss:Position="${side}" ss:LineStyle="Continuous"/>`
  // The joined cells reach from B1 to C3. The second row has cells only on either side of them,
  // and the third isn't in the file at all, so its covered cells are written after the last row.
  const joined = `<?xml version="1.0"?>
<Workbook xmlns="urn:schemas-microsoft-com:office:spreadsheet" xmlns:ss="urn:schemas-microsoft-com:office:spreadsheet">
 <Styles><Style ss:ID="Box"><Borders>${line('Right')}${line('Bottom')}</Borders></Style></Styles>
 <Worksheet ss:Name="One"><Table>
  <Row><Cell ss:Index="2" ss:StyleID="Box" ss:MergeAcross="1" ss:MergeDown="2"/></Row>
  <Row><Cell><Data ss:Type="Number">1</Data></Cell><Cell ss:Index="4"><Data ss:Type="Number">2</Data></Cell></Row>
 </Table></Worksheet>
</Workbook>`
  const file = await openOfficeFile(new TextEncoder().encode(joined), new ReadingBudget(), 'xls')
  const { content } = convertXlsx(file, new FileImages(file))
  const { cells } = content.sh_1 as { cells: Record<number, Record<number, { s: number }>> }
  // The others are compared with the first cell's number, whatever it is.
  const box = cells[0]![1]!.s
  expect(cells).toMatchObject({
    0: { 1: { s: box }, 2: { s: box } },
    1: { 0: { v: 1 }, 1: { s: box }, 2: { s: box }, 3: { v: 2 } },
    2: { 1: { s: box }, 2: { s: box } },
  })
})
