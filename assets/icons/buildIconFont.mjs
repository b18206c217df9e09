// Builds the icon font from svg/. A file's name gives the code point and the name of its glyph.
// Run "node assets/icons/buildIconFont.mjs" after a drawing has changed, and commit the font with it.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import svg2ttf from 'svg2ttf';
import svgpath from 'svgpath';
import { compress } from 'wawoff2';

const drawings = new URL('./svg/', import.meta.url);
const font = new URL('../../app/assets/fonts/velantor-icons.woff2', import.meta.url);

const GRID = 256;
const EM = 1024;

function glyph(file) {
  const [, codePoint, name] = /^([0-9a-f]+)-(.+)\.svg$/.exec(file);
  const outline = / d="([^"]+)"/.exec(readFileSync(new URL(file, drawings), 'utf8'))[1];
  // Fonts count upwards from the baseline, drawings downwards from the top.
  const path = svgpath(outline)
    .scale(EM / GRID, -EM / GRID)
    .translate(0, EM)
    .abs()
    .round(1)
    .toString();
  return `<glyph glyph-name="${name}" unicode="&#x${codePoint};" horiz-adv-x="${EM}" d="${path}"/>`;
}

const glyphs = readdirSync(drawings).sort().map(glyph);
const svgFont = `<svg xmlns="http://www.w3.org/2000/svg"><defs><font id="VelantorIcons" horiz-adv-x="${EM}">
<font-face font-family="VelantorIcons" units-per-em="${EM}" ascent="${EM}" descent="0"/>
<missing-glyph horiz-adv-x="0"/>
${glyphs.join('\n')}
</font></defs></svg>`;

// A fixed time keeps the file the same as long as the drawings are.
const ttf = svg2ttf(svgFont, { ts: 0 });
writeFileSync(font, await compress(ttf.buffer));
console.log(`${glyphs.length} glyphs`);
