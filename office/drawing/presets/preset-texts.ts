/**
 * The preset shapes that most drawings are made of, one text each. Six sections, divided by "|", their items by ",":
 *
 * 1. adjust values: name and default
 * 2. guides: name, operator and operands, in the order in which they are worked out
 * 3. adjust handles: x y
 * 4. connection sites: angle x y
 * 5. text rectangle: left top right bottom
 * 6. paths: optional fill mode, "unstroked" and own coordinate space ("43200x43200"), then
 *    M x y, L x y, C and Q with their points, A with radii, start and sweep angle, Z
 *
 * Names that a shape doesn't set itself, such as `l`, `hc` or `cd4`, are `builtinGuides` (`geometry/guides.ts`). Lengths are in
 * the box's units, fractions in 1/100000, angles in 1/60000 degree, clockwise.
 */
export const presetTexts = {
  // Lines and connectors
  line: '|||cd4 l t,3cd4 r b||M l t L r b',
  lineInv: '|||cd4 l b,3cd4 r t||M l b L r t',
  straightConnector1: '||||l t r b|none M l t L r b',
  bentConnector2: '||||l t r b|none M l t L r t L r b',
  bentConnector3: 'adj1 50000|x1 */ w adj1 100000|x1 vc||l t r b|none M l t L x1 t L x1 b L r b',
  bentConnector4:
    'adj1 50000,adj2 50000|x1 */ w adj1 100000,x2 +/ x1 r 2,y2 */ h adj2 100000,y1 +/ t y2 2|x1 y1,x2 y2||l t r b|none M l t L x1 t L x1 y2 L r y2 L r b',
  bentConnector5:
    'adj1 50000,adj2 50000,adj3 50000|x1 */ w adj1 100000,x3 */ w adj3 100000,x2 +/ x1 x3 2,y2 */ h adj2 100000,y1 +/ t y2 2,y3 +/ b y2 2|x1 y1,x2 y2,x3 y3||l t r b|none M l t L x1 t L x1 y2 L x3 y2 L x3 b L r b',
  curvedConnector2: '||||l t r b|none M l t C wd2 t r hd2 r b',
  curvedConnector3:
    'adj1 50000|x2 */ w adj1 100000,x1 +/ l x2 2,x3 +/ r x2 2,y3 */ h 3 4|x2 vc||l t r b|none M l t C x1 t x2 hd4 x2 vc C x2 y3 x3 b r b',
  curvedConnector4:
    'adj1 50000,adj2 50000|x2 */ w adj1 100000,x1 +/ l x2 2,x3 +/ r x2 2,x4 +/ x2 x3 2,x5 +/ x3 r 2,y4 */ h adj2 100000,y1 +/ t y4 2,y2 +/ t y1 2,y3 +/ y1 y4 2,y5 +/ b y4 2|x2 y1,x3 y4||l t r b|none M l t C x1 t x2 y2 x2 y1 C x2 y3 x4 y4 x3 y4 C x5 y4 r y5 r b',
  curvedConnector5:
    'adj1 50000,adj2 50000,adj3 50000|x3 */ w adj1 100000,x6 */ w adj3 100000,x1 +/ x3 x6 2,x2 +/ l x3 2,x4 +/ x3 x1 2,x5 +/ x6 x1 2,x7 +/ x6 r 2,y4 */ h adj2 100000,y1 +/ t y4 2,y2 +/ t y1 2,y3 +/ y1 y4 2,y5 +/ b y4 2,y6 +/ y5 y4 2,y7 +/ y5 b 2|x3 y1,x1 y4,x6 y5||l t r b|none M l t C x2 t x3 y2 x3 y1 C x3 y3 x4 y4 x1 y4 C x5 y4 x6 y6 x6 y5 C x6 y7 x7 b r b',

  // Rectangles with cut or rounded corners
  rect: '|||3cd4 hc t,cd2 l vc,cd4 hc b,0 r vc|l t r b|M l t L r t L r b L l b Z',
  roundRect:
    'adj 16667|a pin 0 adj 50000,x1 */ ss a 100000,x2 +- r 0 x1,y2 +- b 0 x1,il */ x1 29289 100000,ir +- r 0 il,ib +- b 0 il|x1 t|3cd4 hc t,cd2 l vc,cd4 hc b,0 r vc|il il ir ib|M l x1 A x1 x1 cd2 cd4 L x2 t A x1 x1 3cd4 cd4 L r y2 A x1 x1 0 cd4 L x1 b A x1 x1 cd4 cd4 Z',
  round1Rect:
    'adj 16667|a pin 0 adj 50000,dx1 */ ss a 100000,x1 +- r 0 dx1,idx */ dx1 29289 100000,ir +- r 0 idx|x1 t|3cd4 hc t,cd2 l vc,cd4 hc b,0 r vc|l t ir b|M l t L x1 t A dx1 dx1 3cd4 cd4 L r b L l b Z',
  round2SameRect:
    'adj1 16667,adj2 0|a1 pin 0 adj1 50000,a2 pin 0 adj2 50000,tx1 */ ss a1 100000,tx2 +- r 0 tx1,bx1 */ ss a2 100000,bx2 +- r 0 bx1,by1 +- b 0 bx1,d +- tx1 0 bx1,tdx */ tx1 29289 100000,bdx */ bx1 29289 100000,il ?: d tdx bdx,ir +- r 0 il,ib +- b 0 bdx|tx2 t,bx1 b|0 r vc,cd4 hc b,cd2 l vc,3cd4 hc t|il tdx ir ib|M tx1 t L tx2 t A tx1 tx1 3cd4 cd4 L r by1 A bx1 bx1 0 cd4 L bx1 b A bx1 bx1 cd4 cd4 L l tx1 A tx1 tx1 cd2 cd4 Z',

  // Ellipse and polygons
  ellipse:
    '|idx cos wd2 2700000,idy sin hd2 2700000,il +- hc 0 idx,ir +- hc idx 0,it +- vc 0 idy,ib +- vc idy 0||3cd4 hc t,3cd4 il it,cd2 l vc,cd4 il ib,cd4 hc b,cd4 ir ib,0 r vc,3cd4 ir it|il it ir ib|M l vc A wd2 hd2 cd2 cd4 A wd2 hd2 3cd4 cd4 A wd2 hd2 0 cd4 A wd2 hd2 cd4 cd4 Z',
  triangle:
    'adj 50000|a pin 0 adj 100000,x1 */ w a 200000,x2 */ w a 100000,x3 +- x1 wd2 0|x2 t|3cd4 x2 t,cd2 x1 vc,cd4 l b,cd4 x2 b,cd4 r b,0 x3 vc|x1 vc x3 b|M l b L x2 t L r b Z',
  rtTriangle:
    '|it */ h 7 12,ir */ w 7 12,ib */ h 11 12||3cd4 l t,cd2 l vc,cd4 l b,cd4 hc b,cd4 r b,0 hc vc|wd12 it ir ib|M l b L l t L r b Z',
  parallelogram:
    'adj 25000|maxAdj */ 100000 w ss,a pin 0 adj maxAdj,x1 */ ss a 200000,x2 */ ss a 100000,x6 +- r 0 x1,x5 +- r 0 x2,x3 */ x5 1 2,x4 +- r 0 x3,il */ wd2 a maxAdj,q1 */ 5 a maxAdj,q2 +/ 1 q1 12,il */ q2 w 1,it */ q2 h 1,ir +- r 0 il,ib +- b 0 it,q3 */ h hc x2,y1 pin 0 q3 h,y2 +- b 0 y1|x2 t|3cd4 hc y2,3cd4 x4 t,0 x6 vc,cd4 x3 b,cd4 hc y1,cd2 x1 vc|il it ir ib|M l b L x2 t L r t L x5 b Z',
  trapezoid:
    'adj 25000|maxAdj */ 50000 w ss,a pin 0 adj maxAdj,x1 */ ss a 200000,x2 */ ss a 100000,x3 +- r 0 x2,x4 +- r 0 x1,il */ wd3 a maxAdj,it */ hd3 a maxAdj,ir +- r 0 il|x2 t|3cd4 hc t,cd2 x1 vc,cd4 hc b,0 x4 vc|il it ir b|M l b L x2 t L x3 t L r b Z',
  diamond:
    '|ir */ w 3 4,ib */ h 3 4||3cd4 hc t,cd2 l vc,cd4 hc b,0 r vc|wd4 hd4 ir ib|M l vc L hc t L r vc L hc b Z',

  // Other basic shapes
  plus: 'adj 25000|a pin 0 adj 50000,x1 */ ss a 100000,x2 +- r 0 x1,y2 +- b 0 x1,d +- w 0 h,il ?: d l x1,ir ?: d r x2,it ?: d x1 t,ib ?: d y2 b|x1 t|3cd4 hc t,cd2 l vc,cd4 hc b,0 r vc|il it ir ib|M l x1 L x1 x1 L x1 t L x2 t L x2 x1 L r x1 L r y2 L x2 y2 L x2 b L x1 b L x1 y2 L l y2 Z',

  // Block arrows
  rightArrow:
    'adj1 50000,adj2 50000|maxAdj2 */ 100000 w ss,a1 pin 0 adj1 100000,a2 pin 0 adj2 maxAdj2,dx1 */ ss a2 100000,x1 +- r 0 dx1,dy1 */ h a1 200000,y1 +- vc 0 dy1,y2 +- vc dy1 0,dx2 */ y1 dx1 hd2,x2 +- x1 dx2 0|l y1,x1 t|3cd4 x1 t,cd2 l vc,cd4 x1 b,0 r vc|l y1 x2 y2|M l y1 L x1 y1 L x1 t L r vc L x1 b L x1 y2 L l y2 Z',
  leftArrow:
    'adj1 50000,adj2 50000|maxAdj2 */ 100000 w ss,a1 pin 0 adj1 100000,a2 pin 0 adj2 maxAdj2,dx2 */ ss a2 100000,x2 +- l dx2 0,dy1 */ h a1 200000,y1 +- vc 0 dy1,y2 +- vc dy1 0,dx1 */ y1 dx2 hd2,x1 +- x2 0 dx1|r y1,x2 t|3cd4 x2 t,cd2 l vc,cd4 x2 b,0 r vc|x1 y1 r y2|M l vc L x2 t L x2 y1 L r y1 L r y2 L x2 y2 L x2 b Z',
  upArrow:
    'adj1 50000,adj2 50000|maxAdj2 */ 100000 h ss,a1 pin 0 adj1 100000,a2 pin 0 adj2 maxAdj2,dy2 */ ss a2 100000,y2 +- t dy2 0,dx1 */ w a1 200000,x1 +- hc 0 dx1,x2 +- hc dx1 0,dy1 */ x1 dy2 wd2,y1 +- y2 0 dy1|x1 b,l y2|3cd4 hc t,cd2 l y2,cd4 hc b,0 r y2|x1 y1 x2 b|M l y2 L hc t L r y2 L x2 y2 L x2 b L x1 b L x1 y2 Z',
  downArrow:
    'adj1 50000,adj2 50000|maxAdj2 */ 100000 h ss,a1 pin 0 adj1 100000,a2 pin 0 adj2 maxAdj2,dy1 */ ss a2 100000,y1 +- b 0 dy1,dx1 */ w a1 200000,x1 +- hc 0 dx1,x2 +- hc dx1 0,dy2 */ x1 dy1 wd2,y2 +- y1 dy2 0|x1 t,l y1|3cd4 hc t,cd2 l y1,cd4 hc b,0 r y1|x1 t x2 y2|M l y1 L x1 y1 L x1 t L x2 t L x2 y1 L r y1 L hc b Z',
  homePlate:
    'adj 50000|maxAdj */ 100000 w ss,a pin 0 adj maxAdj,dx1 */ ss a 100000,x1 +- r 0 dx1,ir +/ x1 r 2,x2 */ x1 1 2|x1 t|3cd4 x2 t,cd2 l vc,cd4 x1 b,0 r vc|l t ir b|M l t L x1 t L r vc L x1 b L l b Z',
  chevron:
    'adj 50000|maxAdj */ 100000 w ss,a pin 0 adj maxAdj,x1 */ ss a 100000,x2 +- r 0 x1,x3 */ x2 1 2,dx +- x2 0 x1,il ?: dx x1 l,ir ?: dx x2 r|x2 t|3cd4 x3 t,cd2 x1 vc,cd4 x3 b,0 r vc|il t ir b|M l t L x2 t L r vc L x2 b L l b L x1 vc Z',
} as const
