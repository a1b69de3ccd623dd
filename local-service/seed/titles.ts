/**
 * Supplies the file names for the sample documents, as fixed lists and as a function that combines
 * words into many different names. seedDatabase goes through the lists by index and derives owner,
 * age, star and folder from the position, so inserting or moving a title changes more than the
 * name.
 */
export const personalTitles = [
  'Apartment Lease 2026.pdf',
  'Tax Return 2025 – Draft.pdf',
  'Lisbon Itinerary.pdf',
  'Piano Lessons – Winter Term.pdf',
  'Home Insurance Policy.pdf',
  'Grandma’s Recipes.pdf',
  'Warranty – Washing Machine.pdf',
  'Book Club Notes.pdf',
  'Marathon Training Plan.pdf',
  'Letter to the Landlord.pdf',
  'Car Service Record.pdf',
  'Garden Plan Spring.pdf',
  'Vaccination Certificates.pdf',
  'Moving Checklist.pdf',
  'Application – Evening Class.pdf',
  'Ferry Tickets.pdf',
  'Electricity Bill March.pdf',
  'Portfolio Selection.pdf',
];

/**
 * seedConversations looks up the fire safety report by its exact name.
 */
export const studioTitles = [
  'Boathouse Café – Concept.pdf',
  'Quay Street 14 – Floor Plans.pdf',
  'Client Brief Ferreira.pdf',
  'Fire Safety Report.pdf',
  'Structural Calculation, Roof.pdf',
  'Meeting Minutes 12 May.pdf',
  'Tender Documents School Extension.pdf',
  'Material Samples Overview.pdf',
  'Construction Schedule Q3.pdf',
  'Planning Permission Application.pdf',
  'Invoice 2026-0117.pdf',
  'Site Survey North Plot.pdf',
  'Accessibility Review.pdf',
  'Energy Certificate.pdf',
];

export const teamTitles = [
  'Design Review Checklist.pdf',
  'Facade Studies.pdf',
  'Kitchen Variants A–C.pdf',
  'Lighting Concept.pdf',
  'Moodboard Lobby.pdf',
  'Window Schedule.pdf',
];

export const legalTitles = [
  'Engagement Letter.pdf',
  'Power of Attorney.pdf',
  'Shareholder Agreement – Redline.pdf',
  'Non-Disclosure Agreement.pdf',
  'Employment Contract Template.pdf',
  'Court Calendar.pdf',
];

const subjects = [
  'Annual Report',
  'Budget',
  'Delivery Note',
  'Inspection Protocol',
  'Inventory',
  'Maintenance Log',
  'Purchase Order',
  'Quotation',
  'Safety Briefing',
  'Shift Plan',
  'Supplier Contract',
  'Travel Expenses',
];
const places = ['Turku', 'Oulu', 'Vaasa', 'Kotka', 'Pori', 'Hanko', 'Rauma', 'Kemi'];

/** Returns a unique title for each index, for users with very many documents. */
export function archiveTitle(index: number): string {
  // Works like a counter whose fastest digit is the subject, followed by place and year. Index 12
  // is the first subject with the second place, and index 96 the first of both again, a year
  // earlier. Index 299 gives "Travel Expenses Turku 2023.pdf".
  const subject = subjects[index % subjects.length];
  const place = places[Math.floor(index / subjects.length) % places.length];
  const year = 2026 - (Math.floor(index / (subjects.length * places.length)) % 12);
  // The 12 is the number of years, 2026 down to 2015, and must match the line above. From index
  // 1152 on the combinations repeat, so a number starting at "(2)" keeps the titles apart.
  const part = Math.floor(index / (subjects.length * places.length * 12));
  return `${subject} ${place} ${year}${part > 0 ? ` (${part + 1})` : ''}.pdf`;
}
