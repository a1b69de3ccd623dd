/** What the picker calls a role in a Zurava: "organization_admin" shows as "Admin". */
export function formatRole(role = '') {
  const name = role.replace('organization_', '').replace('billing_', '').replaceAll('_', ' ');
  return name.charAt(0).toUpperCase() + name.slice(1);
}
