/** The presets by the number that old files give their shapes; where there is none, the most similar one takes its place. */
const presetsFrom: readonly (readonly [first: number, presets: string])[] = [
  [
    1,
    'rect roundRect ellipse diamond triangle rtTriangle parallelogram trapezoid hexagon octagon plus star5 rightArrow rightArrow homePlate cube wedgeRoundRectCallout star16 arc line plaque can donut',
  ],
  [
    32,
    'straightConnector1 bentConnector2 bentConnector3 bentConnector4 bentConnector5 curvedConnector2 curvedConnector3 curvedConnector4 curvedConnector5 callout1 callout2 callout3 accentCallout1 accentCallout2 accentCallout3 borderCallout1 borderCallout2 borderCallout3 accentBorderCallout1 accentBorderCallout2 accentBorderCallout3 ribbon ribbon2 chevron pentagon noSmoking star8 star16 star32 wedgeRectCallout wedgeRoundRectCallout wedgeEllipseCallout wave foldedCorner leftArrow downArrow upArrow leftRightArrow upDownArrow irregularSeal1 irregularSeal2 lightningBolt heart rect quadArrow leftArrowCallout rightArrowCallout upArrowCallout downArrowCallout leftRightArrowCallout upDownArrowCallout quadArrowCallout bevel leftBracket rightBracket leftBrace rightBrace leftUpArrow bentUpArrow bentArrow star24 stripedRightArrow notchedRightArrow blockArc smileyFace verticalScroll horizontalScroll circularArrow circularArrow uturnArrow curvedRightArrow curvedLeftArrow curvedUpArrow curvedDownArrow cloudCallout ellipseRibbon ellipseRibbon2 flowChartProcess flowChartDecision flowChartInputOutput flowChartPredefinedProcess flowChartInternalStorage flowChartDocument flowChartMultidocument flowChartTerminator flowChartPreparation flowChartManualInput flowChartManualOperation flowChartConnector flowChartPunchedCard flowChartPunchedTape flowChartSummingJunction flowChartOr flowChartCollate flowChartSort flowChartExtract flowChartMerge flowChartOfflineStorage flowChartOnlineStorage flowChartMagneticTape flowChartMagneticDisk flowChartMagneticDrum flowChartDisplay flowChartDelay',
  ],
  [
    176,
    'flowChartAlternateProcess flowChartOffpageConnector callout1 accentCallout1 borderCallout1 accentBorderCallout1 leftRightUpArrow sun moon bracketPair bracePair star4 doubleWave actionButtonBlank actionButtonHome actionButtonHelp actionButtonInformation actionButtonForwardNext actionButtonBackPrevious actionButtonEnd actionButtonBeginning actionButtonReturn actionButtonDocument actionButtonSound actionButtonMovie',
  ],
  [202, 'rect'],
]

/**
 * The number of a preset is its row's first number plus its place in the string, so names may only
 * be swapped in place: one added or dropped shifts all later names of that row. That is why
 * `rightArrow` stands twice, for 13 and 14. The second row starts at 32 with `straightConnector1`
 * and reaches `rect` at 75, the number of `pictureFrame`. Numbers in the gaps, such as 24 to 31,
 * give undefined, as does the 0 of `shapeNumber` for shapes without a number; `readFreeOutline`
 * then draws the path, or a rectangle without one.
 */
export const presetOfNumber: ReadonlyMap<number, string> = new Map(
  presetsFrom.flatMap(([first, presets]) =>
    presets.split(' ').map((preset, at): [number, string] => [first + at, preset]),
  ),
)

/**
 * Counting from here, `textPlain` is 136, `textArchUp` 144 and the last of the forty names,
 * `textCanDown`, 175. That fills the gap in `presetsFrom` between 135 and 176, so a number is
 * found in one of the two maps at most. A shape with a letter number therefore has no preset
 * outline, and `readWordArt` looks up its form here. Order and count of the names matter as they
 * do above, and a number outside the range leaves the letters to `letterForm` with an empty name.
 */
const firstLetterShape = 136

/** The forms that old files give letters, by the number of their shape. */
export const letterPresetOfNumber: ReadonlyMap<number, string> = new Map(
  'textPlain textStop textTriangle textTriangleInverted textChevron textChevronInverted textRingInside textRingOutside textArchUp textArchDown textCircle textButton textArchUpPour textArchDownPour textCirclePour textButtonPour textCurveUp textCurveDown textCascadeUp textCascadeDown textWave1 textWave2 textDoubleWave1 textWave4 textInflate textDeflate textInflateBottom textDeflateBottom textInflateTop textDeflateTop textDeflateInflate textDeflateInflateDeflate textFadeRight textFadeLeft textFadeUp textFadeDown textSlantUp textSlantDown textCanUp textCanDown'
    .split(' ')
    .map((preset, at): [number, string] => [firstLetterShape + at, preset]),
)

/** The frame of a picture, which has neither line nor fill unless it says so. */
export const pictureFrame = 75
