import { View } from "react-native";
import Svg, { Path } from "react-native-svg";

import { useThemeColor } from "@/design/theme/colors";

const WIDTH = 384;
/** The capitals stand on the line at 84.5, and the tail of the p hangs below it. As much lies above, which centres them. */
const TOP = -25.5;
const HEIGHT = 135.5;

// The letters of the interface's own typeface, Google Sans Flex, under the SIL Open Font License.
const LETTERS = [
  "M0 84.5V70L40.5 14.8H1.8V0H59.6V14.8L19.2 69.8H60.1V84.5Z",
  "M103 86.5Q88.8 86.5 80.2 77.5Q71.7 68.5 71.7 54.4Q71.7 40.4 80.4 31.2Q89.1 22.1 103 22.1Q115.9 22.1 124.3 30.7Q132.7 39.2 132.7 53.4Q132.7 54.8 132.6 55.8Q132.5 56.9 132.2 58.7L79.4 58.8V47H117.4Q116.7 41.6 113 38Q109.2 34.5 103 34.5Q95.9 34.5 91.5 39.6Q87.1 44.8 87.1 53.8Q87.1 63.4 92 69Q96.9 74.5 104.9 74.5Q110.2 74.5 114.3 72.2Q118.4 70 121.8 65.3L131.1 72.6Q126.2 79.5 119.5 83Q112.8 86.5 103 86.5Z",
  "M146.4 110V24H161.4V35.8L157.8 31.9H161.8Q164.5 27.5 169.8 24.8Q175.2 22 181.8 22Q194.1 22 202.1 30.9Q210.2 39.7 210.2 54.1Q210.2 68.2 202.1 77.3Q194.1 86.5 181.7 86.5Q175.4 86.5 170.2 84Q165 81.5 162.4 77.4H162.1V110ZM178.3 73.2Q185.4 73.2 190.2 67.8Q194.9 62.5 194.9 54.2Q194.9 45.8 190.1 40.5Q185.3 35.3 178.3 35.3Q171.3 35.3 166.4 40.5Q161.6 45.7 161.6 54.2Q161.6 62.5 166.4 67.8Q171.2 73.2 178.3 73.2Z",
  "M223.8 84.5V0H239.3V32.9H239.7Q242.3 28 247.5 25Q252.7 22 259 22Q269.3 22 275.1 28.2Q280.9 34.4 280.9 45V84.5H265.3V48.3Q265.3 41.9 262.1 38.5Q259 35 253.2 35Q247.5 35 243.5 39.7Q239.5 44.4 239.5 50.8V84.5Z",
  "M315.3 86.5Q305.6 86.5 299.8 81.2Q293.9 75.9 293.9 67.2Q293.9 57.4 300.9 52Q308 46.5 319.3 46.5Q324.3 46.5 328.7 47.3Q333.1 48.1 336 49.3V46Q336 40.2 332.1 37Q328.3 33.7 321.8 33.7Q316.2 33.7 311.9 35.8Q307.5 37.8 303.6 41.7L295.9 33.2Q302.4 27.3 308.9 24.7Q315.4 22.1 323.7 22.1Q336.9 22.1 344.2 28.3Q351.6 34.5 351.6 46.1V84.5H336V70.9L339.6 75.7H335.7Q333.2 80.2 327.8 83.3Q322.4 86.5 315.3 86.5ZM320.7 74.6Q327.5 74.6 331.8 70.2Q336 65.8 336 59.3V59.1Q333.7 57.5 330.2 56.7Q326.7 55.9 322.9 55.9Q316.8 55.9 313 58.3Q309.2 60.8 309.2 65.6Q309.2 69.8 312.4 72.2Q315.5 74.6 320.7 74.6Z",
  "M368.4 84.5V0H384V84.5Z",
];

export function ZephalWordmark({ height }: { height: number }) {
  const color = useThemeColor("foreground");
  return (
    <View role="img" aria-label="Zephal" accessible>
      <Svg width={(height * WIDTH) / HEIGHT} height={height} viewBox={`0 ${TOP} ${WIDTH} ${HEIGHT}`}>
        {LETTERS.map((letter) => (
          <Path key={letter} d={letter} fill={color} />
        ))}
      </Svg>
    </View>
  );
}
