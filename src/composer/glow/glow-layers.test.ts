/*
 * Checks the gradient strings of the glow by splitting them into layers and comparing sizes,
 * positions and colours.
 */
import { glowHeight, lobesFor, tailFor } from "./glow-layers";

/** The layers of the image, the first on top. */
const layersOf = (image: string) => image.split(/, (?=linear-gradient|radial-gradient)/);

// The height is 36 + 659 + 40 = 735. The centre lobe is 412 × 1.3 wide and 699 × 0.62 high, both
// rounded.
test("the glow is a wash over three lobes on its lower edge, which reach past the sides", () => {
  const height = glowHeight(915);
  expect(height).toBe(735);
  const [wash, centre, left, right] = layersOf(lobesFor("dark", 412, height));
  expect(wash).toMatch(/^linear-gradient\(to top, rgba\(206, 150, 248, 0\.4018\) 0\.00%, .* 25\.85%\)$/);
  expect(centre).toContain("ellipse 536px 433px at 206px 735px");
  expect(left).toContain("ellipse 280px 601px at 0px 735px");
  expect(right).toContain("ellipse 309px 657px at 412px 735px, rgba(206, 150, 248, 0.6417) 0.0%");
  expect(right).toMatch(/rgba\(154, 112, 240, 0\.0000\) 100\.0%\)$/);
});

// Compares only the first colour stop of each layer, since sizes and positions differ between the
// two images.
test("below the glow its colours go on unchanged", () => {
  const first = (image: string) => layersOf(image).map((layer) => layer.match(/rgba\([^)]*\)/)?.[0]);
  expect(first(tailFor("light", 412, 915))).toEqual(first(lobesFor("light", 412, glowHeight(915))));
});
