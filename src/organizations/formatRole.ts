/** Returns the display name of a role: "organization_admin" becomes "Admin". */
export function formatRole(role = '') {
  const name = role.replace('organization_', '').replace('billing_', '').replaceAll('_', ' ');
  return name.charAt(0).toUpperCase() + name.slice(1);
}
