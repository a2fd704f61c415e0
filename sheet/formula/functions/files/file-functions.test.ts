/*
 * Runs single formulas against a small sheet and compares what they give, to pin down how
 * functions behave with the settings for files. The cases of the first table share one calculator
 * and look at the first value of a result, which is why formulas that give lists are often wrapped
 * in CONCAT, SUM, ROWS or INDEX. Several checks are often joined with &, so '40-5' is 40 followed
 * by -5. The second table needs a hidden row, so it builds a workbook of its own for each case.
 */
import { expect, it } from 'vitest'
import { getFirstValue } from '../../../shared/first-value.ts'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * Many results below depend on the gaps as much as on the values, so filling an empty cell breaks
 * cases that seem unrelated. K4, L3, M2 and M4 are empty inside ranges that are used, and J9
 * serves as an empty cell by itself. The 2 stands twice in J, for searches from the end and for
 * counts of different values. N1 and N2 are numbers written as texts beside a real one. L7 has
 * tildes, which also escape wildcards. NPV over M1:M5 must equal NPV of 300, 400 and 500, as the
 * gaps take up no period.
 */
const cells = {
  ...{ J1: 1, J2: 2, J3: 2, J4: 4, J5: 3 },
  ...{ K1: 10, K2: 20, K3: 30, K5: 7 },
  ...{ M1: 300, M3: 400, M5: 500, M6: -1000, N1: '12', N2: '7', N3: 5 },
  ...{ E1: '=1/0', E3: '=""&""', E2: 5 },
  ...{ L1: 'a', L2: 'b', L4: 'd', L5: 'x/y/z', L7: 'x~y~' },
}

/**
 * With the day first, "3/2/2026" is 3 February and comes out as '3.2.', and "30/2/2023" is an
 * error because February has no such day. Cases with dates in texts would give something else if
 * this were turned off. The cases only read the sheet, so one calculator is enough for the whole
 * table.
 */
const calculate = createCalculator(cells, { fileFormulas: { isDayFirst: true } })

// Some results need a trace. In LOOKUP(2,1/(L1:L4<>""),J1:J4) the empty L3 gives a division by 0
// and the others give 1; as 2 is above them all, the last 1 counts, and J4 is 4.
// AGGREGATE(9,6,K1:K5/(J1:J5<4)) skips the error in the fourth row and adds 10, 20, 30 and 7.
// FREQUENCY(J1:J5,{1;3}) counts 1, 3 and 1 values, which the weights 1, 10 and 100 turn into 131.
// With the bounds {3;1;3} the repeated 3 counts nothing, hence '3101'. FORECAST fits (1,10),
// (2,20) and (2,30): the slope is 15 and the start -5, so 3 gives 40.
it.each([
  ['TEXTJOIN(", ",TRUE,L1:L5)', 'a, b, d, x/y/z'],
  ['TEXTJOIN("-",FALSE,L1:L4,"e")', 'a-b--d-e'],
  ['TEXTJOIN({"-","/"},TRUE,J1:J5)', '1-2/2-4/3'],
  ['TEXTJOIN(", ",TRUE,IF(J1:J4=2,K1:K4,""))', '20, 30'],
  // The sheet has no such row.
  ['TEXTJOIN(A9999:A9999,TRUE,L1:L2)', 'ab'],
  ['TREND(A9999:A9999)', '#N/A'],
  ['COUNTIF(VSTACK(A9999:A9999),1)', 0],
  // No row has the number of an empty cell, which is 0.
  ['CHOOSEROWS(J1:J3,VSTACK(A1,2))', '#VALUE!'],
  ['LINEST(J1:J2,A9999:A9999)', '#VALUE!'],
  ['LOOKUP(75,{0,60,70,80},{"F","D","C","B"})', 'C'],
  ['LOOKUP(2.5,J1:K4)', 30],
  // The last number of a column, and the last text
  ['LOOKUP(9E99,K:K)', 7],
  ['LOOKUP(2,1/(L1:L4<>""),J1:J4)', 4],
  ['XMATCH("d",L1:L5)', 4],
  ['MATCH(1,#VALUE!*J1,0)', '#VALUE!'],
  // Four million values have no room.
  ['CHOOSECOLS(ROW(1:2000),ROW(1:2000)^0)', '#VALUE!'],
  ['XMATCH(2,J1:J5,0,-1)', 3],
  // A heading stands above so many numbers.
  ['SUM(SMALL(VSTACK("x",SEQUENCE(20000)),ROW(1:500)))', 125_250],
  ['AGGREGATE(9,6,K1:K5/(J1:J5<4))', 67],
  ['AGGREGATE(15,6,ROW(J1:J5)/(J1:J5=2),2)', 3],
  ['SEARCH("x*z",L5)+SEARCH("*Y*",L5)', 2],
  ['SEARCH("*q*",L5)', '#VALUE!'],
  ['SEARCH("~*","2*3")', 2],
  ['SEARCH("T","İstanbul")', 3],
  ['VLOOKUP("x~~y",{"x~~y",1;"x~y",2},2,0)&COUNTIF(L7,"x~~y*")&COUNTIF(L7,"*y~~")', '211'],
  ['SEARCH("?/z",L5)&ISNUMBER(SEARCH("a?c",L5))', '3FALSE'],
  // The third one has no partner.
  ['ROUND(FORECAST(3,K1:K4,J1:J4),6)&INTERCEPT(K1:K4,J1:J4)', '40-5'],
  ['MID(CELL("filename",A1),FIND("]",CELL("filename",A1))+1,31)', 'Sheet1'],
  ['TEXTBEFORE(L5,"/",2)', 'x/y'],
  ['TEXTAFTER(L5,"/",-1)', 'z'],
  ['SUM(TAKE(K1:K5,-3),DROP(K1:K5,1))', 94],
  // An error, an empty text and a number; one cell is empty.
  ['ROWS(TOCOL(E1:E4,1))&ROWS(TOCOL(E1:E5,3))', '32'],
  ['INDEX(TEXTSPLIT(L5,"/"),1,3)', 'z'],
  ['INDEX(TEXTSPLIT("one, two",", "),2)', 'two'],
  ['SUM(FREQUENCY(J1:J5,{1;3})*{1;10;100})', 131],
  ['CONCAT(FREQUENCY(J1:J5,{3;1;3}))', '3101'],
  // How many different ones there are
  ['SUM(--(FREQUENCY(MATCH(J1:J5,J1:J5,0),ROW(J1:J5)-ROW(J1)+1)>0))', 4],
  ['SUMPRODUCT(FREQUENCY(J1:J5*1,{1;3})*{1;10;100})', 131],
  ['ROUND(INDEX(LINEST(K1:K3,J3:J5),1),6)&ROUND(INDEX(LINEST(K1:K2,J1:J2),1,2),6)', '50'],
  ['ROUND(TREND(K1:K2,J1:J2,7),6)&SUM(TREND(K1:K2,J1:J2))', '7030'],
  ['ROUND(INDEX(TREND(J1:K1,J2:K2),1,2),6)', 10],
  // Known answers of a line, a plane, a cubic and a curve
  [
    'CONCAT(IFNA(ROUND(LINEST({1;2;4},{1;2;3},1,1),3)&" ","-"))',
    '1.5 -0.667 0.289 0.624 0.964 0.408 27 1 4.5 0.167 ',
  ],
  ['CONCAT(ROUND(LINEST({6,8,7,9,17},{1,2,3,4,5;1,1,0,0,2}),6))', '321'],
  ['CONCAT(ROUND(LINEST({1;2;9;28;65},{0;1;2;3;4}^{1,2,3}),6))', '1001'],
  ['CONCAT(ROUND(LOGEST({3;6;12}),6))&ROUND(GROWTH({3;6;12},,5),6)', '21.548'],
  ['CONCAT(MODE.MULT({1,2,2,3,3}))&MODE({1,3,3,2,2})&IFERROR(MODE.MULT(J1,9),"-")', '233-'],
  ['ROUND(CONVERT(K1,"mi","km"),6)&"/"&ROUND(CONVERT(2,"uk_gal","l"),4)', '16.09344/9.0922'],
  ['CONVERT(68,"F","C")&"/"&ROUND(CONVERT(-40,"C","F"),9)&"/"&CONVERT(3,"km2","ha")', '20/-40/300'],
  [
    'CONVERT(80,"Reau","C")&"/"&CONVERT(1,"T","ga")&"/"&ROUND(CONVERT(1,"bushel","l"),2)',
    '100/10000/35.24',
  ],
  ['CONVERT(1,"kg","m")', '#N/A'],
  [
    'ROUND(IMAGINARY(IMSQRT("-4")),9)&IMLN("-1")&IMARGUMENT(-2)',
    '23.14159265358979i3.14159265358979',
  ],
  ['COMPLEX(0,-1)&IMCONJUGATE("3+i")&IMSUB("-8i","3i")', '-i3-i-11i'],
  ['IMSUM("1+j","1+j")&IFERROR(IMSUM("1+i","1+j"),"-")', '2+2j-'],
  ['ROUND(ERF(1,0),6)&ROUND(ERF(1),6)', '-0.8427010.842701'],
  ['ARABIC("-IV")&ERROR.TYPE(LOG(8,1))&LOG(8,2)', '-423'],
  [
    'CONVERT(5,"Pm","Tm")&"/"&CONVERT(2,"fg","ag")&"/"&CONVERT(1,"Pibyte","Tibyte")',
    '5000/2000/1024',
  ],
  ['CONCAT(MMULT(J1:K2,{1;10}))', '101202'],
  ['MMULT(J1:K2,J1:K1)', '#VALUE!'],
  ['CONCAT(MINVERSE({0,2;4,0}))&MDETERM({1,2;3,4})&MINVERSE({1,2;2,4})', '#NUM!'],
  ['CONCAT(MINVERSE({0,2;4,0}))&"/"&MDETERM({0,2;4,0})&"/"&SUM(MUNIT(3))', '00.250.50/-8/3'],
  ['CONCAT(WRAPROWS({1,2,3},2,"-"))&CONCAT(WRAPCOLS({1;2;3},2,"-"))', '123-132-'],
  ['CONCAT(WRAPROWS({1,2},3,"-"))', '12'],
  ['CONCAT(EXPAND({1;2},3,2,0))&EXPAND({1;2},1)', '#VALUE!'],
  ['CONCAT(EXPAND({1;2},3,2,0))&INDEX(EXPAND({1;2},3),3)', '#N/A'],
  ['SHEETS()&SHEET()&SHEET("Sheet1")&ISREF(J1)&ISREF("J1")', '111TRUEFALSE'],
  ['INDEX(VSTACK(J1:K2,J4:K5),4,2)', 7],
  ['SUM(INDEX(HSTACK(L1:L5,J1:K5),0,2))', 12],
  ['TEXT(1234567,"#,##0,K")', '1,235K'],
  ['TEXT(45000,"TT.MM.JJJJ")&TEXT(45000,"ДД.ММ.ГГ")', '15.03.202315.03.23'],
  [
    'TEXT(45000,"jj/mm/aaaa")&TEXT(45000," jj/mm")&TEXT(45000," MM.JJJJ")',
    '15/03/2023 15/03 03.2023',
  ],
  ['TEXT(J9,"0.00")&TEXT(J1,"0%")', '0.00100%'],
  ['TEXT(TRUE,"0")&TEXT("007","@")&TEXT("3/2/2026","d.m.")', 'TRUE0073.2.'],
  ['NPV(0.1,M1:M5)-NPV(0.1,300,400,500)', 0],
  ['IRR(M1:M6)-IRR({300;400;500;-1000})', 0],
  ['COUNTIF(N1:N3,">0")&COUNTIF(N1:N3,12)&COUNTIFS(N1:N3,"<"&J1+98)', '111'],
  ['COUNTIF(N1:N3,"<1/2/2024")', 1],
  ['SUMIF(N1:N3,">0",K1:K3)&SUMIF(N1:N3,">0")', '305'],
  // J9 is empty, which means 0 here.
  ['COUNTIF(J1:J9,J9)&SUMIF({0;1},J9,J1:J2)&SUMIF(J1:J9,J9,K1:K9)', '010'],
  ['COUNTBLANK(J1:J9)&COUNTBLANK(E1:E3)', '41'],
  // Places in the alphabet
  ['COUNTIF(L1:L4,"<="&L2)&SUMPRODUCT(COUNTIF(L1:L4,">"&L1:L2))', '23'],
  ['TIME(J4+32,0,0)', 0.5],
  ['DATEDIF(DATE(2023,1,15),DATE(2024,3,10.5),"md")', 24],
  ['DATEDIF(DATE(2023,1,15),DATE(2024,3,10),"ym")', 1],
  ['PROPER("ann o\'neill-özil "&L1)', "Ann O'Neill-Özil A"],
  ['PROPER("ßa")', 'ßa'],
  ['DATEDIF(9,8,"md")', '#NUM!'],
  ['DAY(EOMONTH(DATE(2024,4,9),-1.9))&ROUND(15,-1.9)', '3120'],
  ['PROPER(J9)', ''],
  ['UPPER("Straße, Ÿ é")', 'STRAßE, Ÿ É'],
  ['PROPER(TRIM(MID("x,ånn o\'neill",FIND(",","x,y")+1,99)))', "Ånn O'Neill"],
  ['YEARFRAC(DATE(2024,7,1),DATE(2024,1,1))+YEARFRAC(DATE(2024,1,1),DATE(2024,7,1))', 1],
  ['YEAR(0)&MONTH(0)&DAY(0)&IFERROR(DAY(""),"-")', '190010-'],
  ['SUM(OFFSET(J4,0,0,-3))&SUM(OFFSET(K2,1,0,-2,-2))', '854'],
  ['WEEKDAY(J9)&WEEKDAY(1)&WEEKDAY(DATE(2024,5,5),2)&IFERROR(WEEKDAY(-1),"-")', '717-'],
  ['MONTH("1May")&MONTH("Mar"&1)&MONTH("2 June")&TEXT(DATEVALUE("4/3"),"d.m.")', '5364.3.'],
  [
    'TEXT("1990年3月7日","d.m.yyyy")&TEXT(DATEVALUE("1990년 3월")," d.m.yyyy")',
    '7.3.1990 1.3.1990',
  ],
  ['YEAR("7/3/90")&YEAR("7-Mar-29")&YEAR("7/3/2030")', '199020292030'],
  ['DATEVALUE("30/2/2023")', '#VALUE!'],
  ['DATEVALUE("30/2/2023 9:02")', '#VALUE!'],
  ['YEARFRAC(DATE(2024,2,29),DATE(2025,2,28))', 1],
  ['ROUND(360*YEARFRAC(DATE(2024,1,31),DATE(2024,2,29),4),6)', 29],
  ['BASE(255,16)', 'FF'],
  ['CHAR(149)&CHAR(65)', '•A'],
  ['UNICHAR(J1+128993)&UNICHAR(9733)', '🟢★'],
  ['UNICHAR(55296)', '#N/A'],
  // Ranges beyond the end of the sheet
  ['MDETERM(A2000:B2001)', '#VALUE!'],
  ['ROWS(EXPAND(A2000:B2001,2,2))', 2],
  ['DOLLAR(-1234.567)', '($1,234.57)'],
  ['DOLLAR(1234.567,0)', '$1,235'],
  ['NUMBERVALUE("1.234,5",",",".")', 1234.5],
  ['NUMBERVALUE("1 250 %%")', 0.125],
  ['TEXTSPLIT(REPT("a;",9999)&REPT("b,",6000),",",";")', '#VALUE!'],
  ['CONCAT(TEXTSPLIT("a,b;c",",",";",,,"-"))', 'abc-'],
  ['TEXTAFTER("aXbxyc",{"x","xy"},2,1)&CONCAT(TEXTSPLIT("aXbxyc",{"xy","x"},,,1))', 'ycabc'],
  // Thousands of signs are looked for in a long text.
  ['TEXTAFTER(REPT("a",32767),"b"&SEQUENCE(3000))', '#CALC!'],
  ['LENB("a中é")&FINDB("文","中文ab")&REPLACEB("中文ab",1,2,"xy")', '43xy文ab'],
  // Half a letter is a space.
  ['LEFTB("中文ab",3)&"|"&RIGHTB("ab中文",3)&"|"&MIDB("中文ab",2,3)', '中 | 文| 文'],
  ['ENCODEURL("a b/ü")&ENCODEURL(LEFT("🟢",1))', 'a%20b%2F%C3%BC%EF%BF%BD'],
  ['FORMULATEXT(E1)&ISFORMULA(E1:E2)&ISFORMULA(E2)&AREAS(E1:E2)', '=1/0TRUEFALSE1'],
  ['FORMULATEXT(E2)', '#N/A'],
  ['CEILING(2.5,-2)', '#NUM!'],
  ['FLOOR(5,0)', '#DIV/0!'],
  ['CEILING(-2.5,2)&FLOOR(-2.5,2)&FLOOR(0,0)', '-2-40'],
  ['ISEVEN("x")', '#VALUE!'],
  ['ROUND(ACOT(-2),4)&ROUND(ACOT(2),4)', '2.67790.4636'],
  // Between the second and the fourth of five
  ['PERCENTRANK(J1:J5,2.5)&PERCENTRANK(J1:J5,2)', '0.50.25'],
  ['ROUND(BINOM.DIST.RANGE(60,0.75,48),4)&ROUND(BINOM.DIST.RANGE(60,0.75,45,50),4)', '0.0840.5236'],
  ['ISODD(-3)&ISEVEN(2.7)', 'TRUETRUE'],
  ['ROUND(T.DIST.RT(-1,10),4)&ROUND(T.DIST.RT(1,10),4)', '0.82960.1704'],
  ['FACT(171)', '#NUM!'],
  ['RANDBETWEEN(3,1)', '#NUM!'],
  ['RANDBETWEEN(1.5,2.5)&MROUND(6.05,0.1)&"/"&MROUND(7.05,0.1)', '26/7.1'],
  ['IPMT(0.1,13,12,100)', '#NUM!'],
  ['VALUE("1 1/2")+"-2 1/4"&VALUE("($5.50)")', '-0.75-5.5'],
  // What a formula itself has must be a number. What it reads from cells needn't.
  ['SUM("x")', '#VALUE!'],
  [
    'SUM(L1:L5,"12%",LEFT("3kg"))&SUM(L1,J1)&SUM(IF(J1,L1),J1)&SUM(XLOOKUP(1,J1:J2,L1:L2))',
    '3.12110',
  ],
  ['MAX(J1,IF(J1=1,"",2))', '#VALUE!'],
  ['MIN(J1,)&AVERAGE(,J4)&SUBTOTAL(4,N1:N3)', '025'],
  ['SUMIF(J1:J3,1,E1:E3)', '#DIV/0!'],
  ['SUMIF(J1:J3,2,E1:E3)&AVERAGEIFS(E1:E3,J1:J3,2)', '55'],
  ['LEN(TRIM("  a  b "&UNICHAR(160)))&IFERROR(RIGHT("ab",-1),"-")', '5-'],
  ['CONCAT(UNIQUE({"North";"NORTH";"east"}))&CONCAT(FILTER(J1:J5,J2:J6))', 'Northeast1224'],
  ['ROWS(A:B)&COLUMNS(2:3)&ROWS(A2:B4)&COUNT(,1,"x","1/2/2024",J1:L1)', '10485761638435'],
  // Of a list, empty cells count, and show 0. L3 is empty.
  ['COUNTA(UNIQUE(L1:L4))&COUNTA(L1:L4)&AGGREGATE(3,6,L1:L4)&TAKE(L3:L4,1)', '433'],
  ['INDEX(FILTER(K1:K5,J1:J5),4)+ROWS(UNIQUE(K:K))', 5],
  [
    'IFERROR(AND(J1=1,"x"),"-")&AND(J1=1,"TRUE")&AND(J1=1,L1)&OR(J1=2,)&SEARCH("~~","a~b")',
    '-TRUETRUEFALSE2',
  ],
  ['CONCAT(SORTBY({1;2;3},{"b";"B";"a"},1,{1;2;3},-1))', '321'],
])('computes %s as %s', (formula, expected) => {
  // The kind of the value counts too: what is joined with & is a text, such as '32', while SUM
  // gives a number, such as 94. Numbers must match exactly, without any tolerance, so a formula
  // whose result may be off in the last digits has to round it itself, as those with LINEST or
  // CONVERT do.
  expect(getFirstValue(calculate(formula))).toEqual(expected)
})

// Options 5 and 7 leave out the hidden row, so 1 and 4 add up to 5, while option 6 leaves out only
// errors and gives 7. In the last case the second largest of 1 and 4 is 1; if the hidden 2 were
// counted, it would be 2.
it.each([
  ['AGGREGATE(9,5,J1:J3)', 5],
  ['AGGREGATE(9,7,J1:J3)', 5],
  ['AGGREGATE(9,6,J1:J3)', 7],
  ['AGGREGATE(14,5,J1:J3,2)', 1],
])('reads %s as %s where a row is hidden', (formula, expected) => {
  // Hides the calculator above, whose J3 is 2 and not 4. Rows count from 0 here, so 1 hides J2.
  // The values 1, 2 and 4 give another sum for each choice of rows, so a wrong result tells which
  // ones were added.
  const calculate = createCalculator(
    { J1: 1, J2: 2, J3: 4 },
    { hiddenRows: [1], fileFormulas: { isDayFirst: true } },
  )
  // Compared without getFirstValue, so the result must be a plain number and not a list with one
  // in it.
  expect(calculate(formula)).toEqual(expected)
})
