/** A page of plain text as a PDF file. */
export function pdfOf(title: string, lines: readonly string[]): Uint8Array {
  // Parentheses delimit a PDF string and the backslash escapes, so each of the three gets a
  // backslash in front: a (b) is written as a \(b\).
  const escaped = (line: string) => line.replace(/[()\\]/g, "\\$&");
  const text = lines.map((line) => `(${escaped(line)}) '`).join("\n");
  // TL sets the leading by which each ' operator moves down before it draws. From the title at
  // 770, Td takes off 14 and the first ' another 18, so the first line stands at 738.
  const page = `BT /F1 20 Tf 72 770 Td 18 TL (${escaped(title)}) Tj 0 -14 Td /F1 11 Tf\n${text}\nET`;
  // An object's number is its place in this array plus one. References such as 4 0 R are written
  // out by hand, so reordering the entries would break them.
  const objects = [
    "<< /Type /Catalog /Pages 2 0 R >>",
    "<< /Type /Pages /Kids [3 0 R] /Count 1 >>",
    "<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>",
    `<< /Length ${page.length} >>\nstream\n${page}\nendstream`,
    "<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>",
  ];
  let file = "%PDF-1.4\n";
  const places = objects.map((object, at) => {
    // Taken before the object is appended, since the table needs the place where it begins: 9 for
    // the first. Latin-1 writes one byte per UTF-16 unit, which lets string lengths serve as byte
    // offsets.
    const place = file.length;
    file += `${at + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(place).padStart(10, "0")} 00000 n \n`;
  });
  const count = objects.length + 1;
  const table = `xref\n0 ${count}\n0000000000 65535 f \n${places.join("")}`;
  // The table is not part of file yet, so the length of file is exactly where xref begins.
  return Buffer.from(
    `${file}${table}trailer\n<< /Size ${count} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`,
    "latin1",
  );
}

export const LEASE_LINES = [
  "",
  "Between Hannah Brook, the landlord, and Ada Quill, the tenant.",
  "",
  "1. The flat on the second floor of 14 Mill Lane has three rooms, a kitchen and a bath.",
  "2. The lease begins on 1 March 2025 and runs until one side ends it.",
  "3. The rent is 980 a month, heating included, due on the third working day.",
  "4. Either side may end the lease with three months' notice.",
  "5. Small repairs up to 80 are the tenant's, all others the landlord's.",
  "6. A cat is welcome.",
];

export const EXPENSES = `Month,Flour,Butter,Rent,Wages,Sales
January,410,380,1450,3200,7120
February,395,362,1450,3200,7340
March,430,401,1450,3350,8015
April,442,418,1450,3350,8290
May,468,455,1450,3600,9105
June,451,437,1450,3600,8870
`;

export const PACKING_LIST = `# Packing list, three days

- [x] Passport and train tickets
- [x] Rain jacket
- [ ] Charger and the short cable
- [ ] One book, not four

**Leave at home:** the second pair of shoes.
`;

export const STARTER_NOTES = `Feeding times of the starter

07:00  50 g starter, 100 g flour, 100 g water, 26 degrees
12:30  doubled, smells of yoghurt
18:00  fed again, kept at 21 degrees overnight

If it smells of nail polish, it is hungry: feed it twice in a row.
`;
