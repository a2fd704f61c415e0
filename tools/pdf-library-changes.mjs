/*
 * Holds a table of text replacements, by file of the PDF library, that `trimPdfLibrary` applies
 * while the bundler loads those files. It runs the edits from top to bottom with `String.replace`,
 * each on the result of the one before, and only then empties the parts that the viewer doesn't
 * use. Edits on `/^/` put an import at the head of the file, so that code written in by later
 * edits can call the viewer's own modules. An edit that changes nothing, or whose text isn't there
 * exactly once (unless its pattern has `g`), makes the build throw, after all edits of that file
 * were tried.
 */
import { wordsInCode } from './brotli-words.mjs'
import { formChanges } from './pdf-form-changes.mjs'
import { textChanges } from './pdf-text-changes.mjs'
import { viewerModule } from './viewer-module.mjs'

/*
 * What the viewer changes in the PDF library, which has no other door for it. Each change says
 * - `why` the library's own way won't do,
 * - `where` in the library that is,
 * - what it is `shownBy`: a test that fails without it, or else what to look at,
 * - and its `edits`: [what the file says, what it should say]. What an edit names has to be there once; some need the edits
 *   of changes above them. A pattern with `g` is for all its places.
 *
 * After an update of the library, the build names the changes that no longer fit. Take such a one out, and try what shows it.
 * If nothing is missing, the library does it by itself now: leave the change out, and the module of `common/pdf-library/` that
 * it calls. Else find its place again by `where`, and write its edits anew.
 */

const errorWithoutTrace = {
  why: 'For an error that is made while a file of code loads, browsers parse all of it again.',
  where: "what the library's own errors inherit from",
  shownBy: '`npm run bench`: the time until the first PDF file stands',
  edits: [
    [
      'BaseException.prototype = new Error();',
      'BaseException.prototype = Object.create(Error.prototype);',
    ],
  ],
}

/**
 * Keys have to equal the path after `pdfjs-dist/`, else the edits are passed over without an
 * error. Order counts: `textChanges` has an edit that looks for `const glyphUnicode =
 * actualTexts`, which an earlier one writes. In replacements `$&` is the text found, also for a
 * plain string, but `$1` needs a pattern with a group. Both edits on `preferAnimation: false` keep
 * it by `$&`, so the second still finds it. For meshes, a triangle 10 rows high and 11 wide counts
 * (10 + 1) * (11 + 9) / 2 = 110, and a canvas of 1000 by 1000 stops past 14 million.
 */
export const pdfLibraryChanges = {
  'build/pdf.mjs': [
    errorWithoutTrace,
    {
      why: 'Whoever bounds what is drawn on a canvas has to know how long a line is.',
      where: 'the paths that operators are made into, all of them `Path2D`',
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [/^/, `import { MeasuredPath as Path2D } from ${viewerModule('measured-path.ts')};\n`],
      ],
    },
    {
      why: 'Browsers leave light lines between rectangles that share an edge.',
      where: "`fill` and `eoFill` of a path, on the page's canvas",
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [/^/, `import { fillPath } from ${viewerModule('fill-path.ts')};\n`],
        [
          /ctx\.fill\(path, "evenodd"\);(\s*this\.pendingEOFill = false;\s*\} else \{\s*)ctx\.fill\(path\);/,
          'fillPath(ctx, path, "evenodd");$1fillPath(ctx, path);',
        ],
      ],
    },
    {
      why: 'It looks at the clock after ten operations of a page, never within a pattern, and before the browser has drawn them. As that counts now, the time for one frame is longer.',
      where: "the loop over a page's operators, and what draws the tile of a pattern",
      shownBy: 'om/pdf/pages/drawing-limits.test.ts',
      edits: [
        [/^/, `import { drawingPace } from ${viewerModule('drawing-pace.ts')};\n`],
        ['EXECUTION_TIME = 15', 'EXECUTION_TIME = 30'],
        ['argsArrayLen - i > EXECUTION_STEPS && ', ''],
        [
          /if \(chunkOperations && \+\+steps > EXECUTION_STEPS\) \{\s*if \(/,
          `{
        drawingPace.follow(this.ctx, chunkOperations);
        if (chunkOperations && `,
        ],
        [
          /graphics\.executeOperatorList\(operatorList\);\s*graphics\.endDrawing\(\);/,
          'drawingPace.drawPattern(() => { $& });',
        ],
      ],
    },
    {
      why: 'It paints all triangles of a mesh in one go: they may cover its canvas four times, and ten million pixels more, so that small ones keep all. Each row of a triangle counts some pixels more than it has, as it takes time of its own.',
      where: 'what paints one triangle, once its corners are in order',
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [
          'if (y1 >= y3) {',
          `context.painted = (context.painted ?? 0) +
    (y3 - y1 + 1) * (Math.max(x1, x2, x3) - Math.min(x1, x2, x3) + 9) / 2;
  if (y1 >= y3 || context.painted > 1e7 + 4 * data.width * data.height) {`,
        ],
      ],
    },
    {
      why: 'It has notes on signs at the margin open beyond the page.',
      where: "the constructor of a note's popup, which places it",
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [/^/, `import { placeNote } from ${viewerModule('note-place.ts')};\n`],
        [
          /style\.left = `\$\{this\.#position\[0\]\}%`;\s*style\.top = `\$\{this\.#position\[1\]\}%`;/,
          `placeNote(style, normalizedRect.map((side, index) =>
      index % 2 ? 100 * (side - pageY) / pageHeight : 100 * (side - pageX) / pageWidth));`,
        ],
      ],
    },
    {
      why: 'What is reached by a global object is kept in the build, used or not.',
      where: 'what the file puts into `globalThis` at its end',
      shownBy: '`npm run build`: the size of the scripts with the library',
      edits: [
        [/^\{\n {2}globalThis\._pdfjsTestingUtils = .*?^\}$/ms, ''],
        [/^globalThis\.pdfjsLib = \{.*?^\};$/ms, ''],
      ],
    },
    {
      why: "Where no worker runs, the page loads the worker's script, which is built without exports.",
      where: 'the getter that sets up the worker in the page',
      shownBy: 'a PDF file in the built viewer, where the page may start no workers',
      edits: [
        [
          'return worker.WorkerMessageHandler;',
          'return globalThis.pdfjsWorker.WorkerMessageHandler;',
        ],
      ],
    },
  ],
  'build/pdf.worker.mjs': [
    errorWithoutTrace,
    {
      why: 'It has all pictures of a page in the memory at once, each with all its points.',
      where:
        "where an operator for a picture has it unpacked; and browsers' own decoder for JPEG; and stencils",
      shownBy:
        'the memory that a page of large scans takes; large-pictures.test.ts tells that they look right',
      edits: [
        [
          /^/,
          `import { PagePictures } from ${viewerModule('page-pictures.ts')};
import { unpackLargeStencil } from ${viewerModule('large-stencil.ts')};
const pictureTools = () =>
  ({ Stream, FlateStream, PredictorStream, JpegStream, JpxStream, rgb: ColorSpaceUtils.rgb });\n`,
        ],
        [
          /imgData = await (imageObj\.createImageData\(false, isOffscreenCanvasSupported\));/,
          `this.pagePictures ??= new PagePictures(pictureTools());
      imgData = await this.pagePictures.unpack(imageObj, () => $1);`,
        ],
        [/type: "image\/jpeg",\s*preferAnimation: false/, '$&,\n        ...this.fittingSize'],
        [
          'const imgArray = await image.getImageData(computedLength);',
          `const stencil = isOffscreenCanvasSupported &&
      await unpackLargeStencil(image, width, height, inverseDecode, pictureTools());
    if (stencil) {
      return { data: null, width: stencil.width, height: stencil.height, interpolate, bitmap: stencil };
    }
    $&`,
        ],
      ],
    },
    {
      why: "A photo whose colours are the device's, by the file, may have a profile of its own, which says otherwise.",
      where: "what browsers' own decoder for JPEG is told",
      shownBy: 'om/pdf/pages/photo-colors.test.ts',
      edits: [
        [
          /type: "image\/jpeg",\s*preferAnimation: false/,
          `$&,
        colorSpaceConversion: this.dict?.get("CS", "ColorSpace") instanceof Name ? "none" : "default"`,
        ],
      ],
    },
    {
      why: 'It draws nothing of a picture that lacks some bytes.',
      where: 'where the bytes of a picture are read, before they become points',
      shownBy: 'om/pdf/pages/damaged-files.test.ts',
      edits: [
        [/^/, `import { fillUp } from ${viewerModule('fill-up.ts')};\n`],
        [
          /(const imageBytes = )(await this\.image\.getImageData\(length, this\.jpxDecoderOptions\));/,
          '$1fillUp($2, length, this);',
        ],
      ],
    },
    {
      why: 'What was read of a damaged stream before its fault is worth showing.',
      where: 'the loop that unpacks deflated data',
      shownBy: 'om/pdf/pages/damaged-files.test.ts',
      edits: [
        [
          /(let limit = buffer \? buffer\.length : 0;\s*let pos = this\.bufferLength;)(\s*while \(true\) \{.*?\n {4}\})/s,
          `$1
    try {$2
    } catch (error) {
      this.bufferLength = pos;
      this.#endsStreamOnError(error.message);
    }`,
        ],
      ],
    },
    {
      why: 'A small file may hold a drawing of gigabytes, which would take all memory. A page with more than 128 MB of commands is drawn as far as these go.',
      where: "what unpacks the streams of a page's content by the browser's own means",
      shownBy: 'the memory that a page takes whose content is a gigabyte of spaces, packed',
      edits: [
        [
          'async asyncGetBytesFromDecompressionStream(name) {',
          'async asyncGetBytesFromDecompressionStream(name, most = Infinity) {',
        ],
        [
          /(for await \(const chunk of readable\) \{\s*chunks\.push\(chunk\);\s*totalLength \+= chunk\.byteLength;)/,
          '$1 if (totalLength > most) break;',
        ],
        // Browsers unpack whatever they get at once, however much that is.
        [
          /writer\.write\(bytes\)(\.then\([^;]*;[^;]*;[^;]*;\s*const chunks = \[\];)/,
          `(async () => {
        for (let at = 0; at < bytes.length; at += 65536) {
          await writer.write(bytes.subarray(at, at + 65536));
        }
      })()$1`,
        ],
        [
          /async asyncGetBytes\(\) (\{[^}]*\} = await this\.asyncGetBytesFromDecompressionStream\("deflate")\)/,
          'async asyncGetBytes(most) $1, most)',
        ],
        ['await content.asyncGetBytes()', 'await content.asyncGetBytes(2 ** 27)'],
        ['item.asyncGetBytes()', 'item.asyncGetBytes(2 ** 27)'],
      ],
    },
    {
      why: 'A page that a file names and lacks would take all after it along.',
      where: 'the walks through the tree of pages: to one page, and to all',
      shownBy: 'om/pdf/pages/damaged-files.test.ts',
      edits: [
        [
          'if (!(currentNode instanceof Dict)) {',
          `$&
        if (currentPageIndex++ !== pageIndex) continue;`,
        ],
        [
          /(addPageError\(new FormatError\("Page dictionary kid reference[^"]*"\)\);\s*)break;/,
          '$1queueItem.posInKids++; continue;',
        ],
      ],
    },
    {
      why: 'Its formula for inks has printed black a bluish grey, which most texts for printers are in.',
      where: 'what makes red, green and blue of four inks: the part of black alone',
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [/^/, `import { takenByBlack } from ${viewerModule('black-ink.ts')};\n`],
        ['k * (-21.86122147463605 * k - 189.48180835922747)', '-takenByBlack(k, 0)'],
        ['k * (-20.737325471181034 * k - 187.80453709719578)', '-takenByBlack(k, 1)'],
        ['k * (-22.33816807309886 * k - 180.12613974708367)', '-takenByBlack(k, 2)'],
      ],
    },
    ...textChanges,
    ...formChanges,
    {
      why: 'So many equal pictures become one operation. A large one takes the page milliseconds each time.',
      where: "the optimizer of a page's operators",
      shownBy: 'the longest task while a page with 1000 equal pictures is drawn',
      edits: [
        ['MAX_IMAGES_IN_BLOCK = 1000', 'MAX_IMAGES_IN_BLOCK = 50'],
        ['MAX_SAME_IMAGES_IN_MASKS_BLOCK = 1000', 'MAX_SAME_IMAGES_IN_MASKS_BLOCK = 50'],
      ],
    },
    {
      why: 'It unpacks a large dictionary, which every worker would do at its start. Few files need it.',
      where: 'the decoder for Brotli',
      shownBy: '`npm run bench`: the time until the first PDF file stands',
      edits: [
        [
          'let BrotliDecode = makeBrotliDecode();',
          'let BrotliDecode = bytes => (BrotliDecode = makeBrotliDecode())(bytes);',
        ],
      ],
    },
    {
      why: 'A sixth of what a first file loads are words for Brotli, and few files need them.',
      where: "the decoder's dictionary, and where the worker hears of the page's settings",
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [
          /^/,
          `import { brotliWords } from ${viewerModule('brotli-words.ts')};\nlet filesFolder;\n`,
        ],
        [wordsInCode, 'brotliWords(filesFolder), ""'],
        ['JpxImage.setOptions(options);', '$&\n    filesFolder = options.wasmUrl;'],
      ],
    },
    {
      why: 'It makes a class for every object that it reads, and browsers are ten times as slow with those.',
      where: '`makeSubStream` of a stream that comes in chunks',
      shownBy: '`npm run bench`: the time until the first PDF file stands',
      edits: [
        [
          /(function ChunkedStreamSubstream\(\) \{\}.*?)const subStream = new ChunkedStreamSubstream\(\);/s,
          `if (!Object.hasOwn(this, "Substream")) {
      $1this.Substream = ChunkedStreamSubstream;
    }
    const subStream = new this.Substream();`,
        ],
      ],
    },
    {
      why: 'A file that was cut off has lost the trailer, which says where its pages are. Many programs write that first. Without the trailer nobody can read an encrypted one.',
      where: 'the end of `indexObjects`, where no trailer was found',
      shownBy: 'om/pdf/pages/damaged-files.test.ts',
      edits: [
        [
          /if \(obj instanceof Dict && obj\.has\("Root"\)\) \{\s*return obj;\s*\}/,
          `$&
        if (isDict(obj, "Catalog") && !/\\/Filter\\s*\\/Standard\\b/.test(bufferStr)) {
          const trailer = new Dict(this);
          trailer.set("Root", ref);
          return trailer;
        }`,
        ],
      ],
    },
  ],
  'web/pdf_viewer.mjs': [
    {
      why: 'It takes the library from a global object, which would keep all of it in the build.',
      where: 'the first and last lines of the file',
      shownBy: '`npm run build`: the size of the scripts with the library',
      edits: [
        [/^const (\{[^}]*\}) = globalThis\.pdfjsLib;$/m, "import $1 from 'pdfjs-dist';"],
        [/^globalThis\.pdfjsViewer = \{.*?^\};$/ms, ''],
      ],
    },
  ],
}
