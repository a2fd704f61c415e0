import { viewerModule } from './viewer-module.mjs'

/** Of `pdf-library-changes.mjs`, what makes a text of the letters that a page has. */
export const textChanges = [
  {
    why: 'It would read the numbers that a map gives letters as those of the font.',
    where: 'where a font without a map to Unicode gets the one of its collection',
    shownBy: 'om/pdf/text/actual-texts.test.ts',
    edits: [
      [/^/, `import { orderingOf } from ${viewerModule('letter-numbers.ts')};\n`],
      [
        /(ucs2CMapName = .*?-\$\{)(ordering)(\}-UCS2)/,
        '$1orderingOf(properties.cidEncoding, $2)$3',
      ],
    ],
  },
  {
    why: 'It takes the codes of letters that are pictures for those of Western Europe.',
    where: 'where a font without a map to Unicode gets one by the names of its letters',
    shownBy: 'om/pdf/text/actual-texts.test.ts',
    edits: [
      [/^/, `import { lettersOfBitmaps } from ${viewerModule('bitmap-letters.ts')};\n`],
      [
        'assert(!properties.composite, "Must be a simple font.");',
        `$&
    const ofBitmaps = properties.type === "Type3" && lettersOfBitmaps(properties.differences);
    if (ofBitmaps) return ofBitmaps;`,
      ],
    ],
  },
  {
    why: 'It takes the width of signs that a font lacks for that of a letter, so that no font with another one is monospaced. Digits alone tell nothing: most fonts have them equally wide. So fonts with no more than 20 widths are judged as before.',
    where: 'where it finds out whether all letters of a font have one width',
    shownBy: 'om/pdf/pages/library-changes.test.ts',
    edits: [
      [
        'let firstWidth = defaultWidth;',
        `const isTold = !properties.composite && Object.values(glyphsWidths).filter(Boolean).length > 20;
    let firstWidth = isTold ? 0 : defaultWidth;`,
      ],
    ],
  },
  {
    why: 'It would show letters for the signs of a missing font.',
    where: 'where a font without a file gets its letters, by its name',
    shownBy: 'om/pdf/pages/library-changes.test.ts',
    edits: [
      [/^/, `import { symbolCodes } from ${viewerModule('symbol-codes.ts')};\n`],
      [
        '} else if (isStandardFont || isMappedToStandardFont) {',
        `} else if (symbolCodes(name)) {
      this.toFontChar = symbolCodes(name);
    $&`,
      ],
    ],
  },
  {
    why: 'It reads the signs that are drawn, whatever the file says that they mean, takes letters with a mark for marks, and leaves out what parts the letters of Persian words.',
    where: '`getTextContent`: its glyphs and marked content; and the pattern that sorts glyphs',
    shownBy: 'om/pdf/text/actual-texts.test.ts',
    edits: [
      [/^/, `import { ActualTexts } from ${viewerModule('actual-texts.ts')};\n`],
      ['const twoLastChars = [" ", " "];', 'const actualTexts = new ActualTexts();\n    $&'],
      [
        /category,\s*originalCharCode\s*\} = glyph;/,
        'originalCharCode } = glyph;\n        const category = actualTexts.categoryOf(glyph.category, glyph.unicode);',
      ],
      [
        'const glyphUnicode = glyph.unicode;',
        'const glyphUnicode = actualTexts.read(glyph.unicode, glyph.width);',
      ],
      [
        /(case OPS\.beginMarkedContent:\s*)(flushTextContentItem\(\);)/,
        '$1actualTexts.begin();\n            $2',
      ],
      [
        /(case OPS\.beginMarkedContentProps:\s*)(flushTextContentItem\(\);)/,
        `$1const named = args[1] instanceof Name && resources.get("Properties");
            const marked = named instanceof Dict ? named.get(args[1].name) : args[1];
            const actualText = marked instanceof Dict && marked.get("ActualText");
            actualTexts.begin(typeof actualText === "string" ? stringToPDFString(actualText) : undefined);
            $2`,
      ],
      [
        /(case OPS\.endMarkedContent:\s*)(flushTextContentItem\(\);)/,
        '$1actualTexts.end();\n            $2',
      ],
      ['|(\\\\p{Mn})|', '|^(\\\\p{Mn}+)$|'],
    ],
  },
  {
    why: 'A gap without a space, in a text that has some, is the place of letters in another font, which follow later.',
    where: '`getTextContent`: where it takes gaps for spaces',
    shownBy: 'om/pdf/text/actual-texts.test.ts',
    edits: [
      [
        'const twoLastChars = [" ", " "];',
        '$&\n    let hasSpaces = false;\n    let isSpaced = false;',
      ],
      ['saveLastChar(" ");', '$&\n          hasSpaces = isSpaced = true;'],
      [
        'width <= textOrientation * textContentItem.spaceInFlowMax',
        '$& && (isSpaced || !hasSpaces)',
      ],
      [
        'const glyphUnicode = actualTexts',
        'isSpaced &&= category.isZeroWidthDiacritic;\n        $&',
      ],
    ],
  },
  {
    why: 'It would take each word of a scan that lies askew for a line: they are as wide as in the picture, so their scales differ.',
    where: '`getTextContent`: how far a glyph is from the one before, by the direction of the text',
    shownBy: 'om/pdf/text/actual-texts.test.ts',
    edits: [
      [
        'applyInverseRotation(lastPosX, lastPosY, textContentItem.prevTransform)',
        'applyInverseRotation(lastPosX, lastPosY, currentTransform)',
      ],
      ['(matrix[2] * x + matrix[3] * y) / scale', '$&Y'],
      [
        'const scale = Math.hypot(matrix[0], matrix[1]);',
        '$&\n      const scaleY = Math.hypot(matrix[2], matrix[3]);',
      ],
    ],
  },
  {
    why: "What has no width mustn't have the space before it seen again behind it.",
    where: '`getTextContent`: what is kept of a glyph for the next one',
    shownBy: 'om/pdf/text/actual-texts.test.ts',
    edits: [
      [
        /if \(scaledDim\) \{(\s*textChunk\.prevTransform)/,
        'if (scaledDim || !category.isZeroWidthDiacritic) {$1',
      ],
      [
        'if (saveLastChar(glyphUnicode)) {',
        'if (glyphUnicode && saveLastChar(glyphUnicode)) {\n          textChunk.prevTransform = getCurrentTextTransform();',
      ],
    ],
  },
  {
    why: 'What is between a mark and its letter is no space.',
    where: '`getTextContent`: where it compares the places of two glyphs',
    shownBy: 'om/pdf/text/actual-texts.test.ts',
    edits: [
      [
        'const textOrientation = Math.sign(textContentItem.width || textContentItem.totalWidth);',
        `let textOrientation = Math.sign(textContentItem.width || textContentItem.totalWidth);
      if (textOrientation === 0 && textContentItem.initialized) {
        const isMark = textContentItem.str.some(Boolean);
        if (isMark && Math.abs(advanceY) <= 0.5 * textContentItem.height) {
          resetLastChars();
          flushTextContentItem();
          return true;
        }
        if (!isMark) textOrientation = 1;
      }`,
      ],
    ],
  },
]
