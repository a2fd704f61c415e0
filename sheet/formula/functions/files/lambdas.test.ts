/*
 * Checks functions that formulas define: which names they see, how they call themselves, and what
 * MAP, REDUCE and the like make of their results. Runaway calls must end in an error instead of
 * hanging.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * digits doesn't cut off decimals: 12345 needs four divisions to fall below 10, at 1.2345, which
 * makes 5. sumTo(-1) moves away from 0 and never meets its end. outside has no k of its own, and
 * mustn't find that of its caller.
 */
const calculate = createCalculator(
  { A1: 3, A2: 7, A4: 1, B1: 'ann', B2: 'bob' },
  {
    fileFormulas: { isDayFirst: true },
    names: {
      double: 'LAMBDA(n,n*2)',
      outside: 'LAMBDA(n,n+k)',
      digits: 'LAMBDA(n,IF(n<10,1,1+digits(n/10)))',
      sumTo: 'LAMBDA(n,IF(n=0,0,n+sumTo(n-1)))',
      endless: 'LAMBDA(n,endless(n)+endless(n))',
    },
  },
)

it.each([
  ['LET(f,LAMBDA(x,y,x*10+y),f(1,2)+f(f(1,1),0))', 122],
  // The names that hold are those where it was written.
  ['LET(k,5,f,LAMBDA(x,x+k),LET(k,100,f(1)))', 6],
  ['LET(k,5,outside(1))', '#NAME?'],
  ['double(A2)&digits(12345)', '145'],
  ['sumTo(150)', 11_325],
  ['sumTo(-1)', '#NUM!'],
  ['LET(f,LAMBDA(x,y,x),f(1))', '#VALUE!'],
  ['LAMBDA(x,x)', '#CALC!'],
  ['1+LAMBDA(x,x*10)(A1+1)^2&LAMBDA(a,LAMBDA(b,a-b))(9)(2)', '16017'],
  ['IF(A1=3,LAMBDA(x,y,x*y)(A1,A2),0)&SUM(LAMBDA(x,x*2)(A1:A4))', '2122'],
  ['LAMBDA(x,x)()', '#VALUE!'],
  ['MAP(A1:A4,LAMBDA(a,a*2))', [[6], [14], [0], [2]]],
  ['MAP({1,2,3},{10,20},LAMBDA(a,b,a+b))', [[11, 22, '#N/A']]],
  ['MAP({1,2},LAMBDA(a,A1:A2))', [['#CALC!', '#CALC!']]],
  ['REDUCE("",B1:B2,LAMBDA(all,one,all&LEFT(one)))', 'ab'],
  ['REDUCE(1,{2;3},LAMBDA(all,one,VSTACK(all,one*one)))', [[1], [4], [9]]],
  ['SCAN(0,A1:B1,LAMBDA(sum,one,sum+LEN(one)))', [[1, 4]]],
  ['BYROW({1,2;3,4},LAMBDA(row,SUM(row)))', [[3], [7]]],
  ['BYCOL({1,2;3,4},LAMBDA(col,MAX(col)))', [[3, 4]]],
  // Cells stay cells: a text among them is left out, and an empty one isn't counted.
  ['BYROW(A1:B4,LAMBDA(row,COUNTA(row)))', [[2], [2], [0], [1]]],
  ['SCAN(0,A1:B1,LAMBDA(sum,one,SUM(sum,one)))', [[3, 3]]],
  [
    'MAKEARRAY(2,2,LAMBDA(r,c,r*10+c))',
    [
      [11, 12],
      [21, 22],
    ],
  ],
  ['MAP(A1:A2,5)', [['#VALUE!'], ['#VALUE!']]],
  // Each ends somewhere.
  ['LET(f,LAMBDA(x,endless(x)),f(1))', '#CALC!'],
  ['LET(f,LAMBDA(g,g(g)),f(f))', '#NUM!'],
  ['MAKEARRAY(9999,9999,LAMBDA(r,c,1))', '#VALUE!'],
])('computes %s as %s', (formula, expected) => {
  // Whole results are compared, so their shape counts: [[3], [7]] is a column, [[3, 4]] a row.
  expect(calculate(formula)).toEqual(expected)
})
